import { useContext, useState } from 'react';

import type { RoleRow } from '@/client/admin/roles';
import { useSaveRolePermissions } from '@/client/admin/useRoles';
import { mergeLists } from '@/client/http/mergeLists';
import { forgetSaved } from '@/kit/form/drafts';
import { PlaceContext } from '@/kit/form/leave';
import { useDraft } from '@/kit/form/useDraft';
import { useFormSender } from '@/kit/form/useFormSender';
import { counted } from '@/rules/fmt';

import { WHOLE_VIEW, type EditorView } from './editorRows';
import { withUnseen, type PermissionModel, type Selection } from './permissionModel';

/** Receives the current permissions and returns the new ones. */
export type ChangeSelection = (edit: (now: Selection) => Selection) => void;

/** The changes to a role's permissions, and how to save them. A lock keeps them like all typed work. */
export function useRoleEditor(role: RoleRow, model: PermissionModel) {
  const place = useContext(PlaceContext);
  // Always in the model's order, so that the same choice gives the same draft.
  const inOrder = (selection: Selection) => model.allIds.filter((id) => selection.has(id));
  const [saved, setSaved] = useState(() => inOrder(new Set(role.permissionIds)));
  const [view, setView] = useState<EditorView>(WHOLE_VIEW);
  const [justSaved, setJustSaved] = useState(false);

  const { value, opened, set, dirty, discard } = useDraft(
    place,
    { held: saved },
    {
      lossOf: ({ held }) => ({
        subtitle: `Administration · Roles · ${role.name}`,
        message: `You have ${counted(changesIn(held, saved), 'unsaved change')} to ${role.name}. Leaving now will lose them.`,
      }),
    },
  );
  const { held } = value;
  const write = useSaveRolePermissions();
  const { send, free, waiting } = useFormSender(place, write);

  const draftOf = (shown: readonly string[]) => ({
    id: role.id,
    permissionIds: withUnseen(model, shown, role.permissionIds),
  });
  const save = (onSaved?: () => void) => {
    const onSuccess = (permissionIds: readonly string[]) => {
      const stored = inOrder(new Set(permissionIds));
      free();
      // Others may have changed some, and more may have been typed since.
      set((now) => ({ held: inOrder(new Set(mergeLists(stored, now.held, [held], String))) }));
      forgetSaved(place, { held: stored });
      setSaved(stored);
      setJustSaved(true);
      setView((now) => ({ ...now, changedOnly: false }));
      onSaved?.();
    };
    send({ ...draftOf(held), opened: draftOf(opened.held) }, { held }, { onSuccess });
  };

  return {
    selection: new Set(held) as Selection,
    saved: new Set(saved) as Selection,
    changes: changesIn(held, saved),
    dirty,
    busy: write.isPending || waiting,
    justSaved: justSaved && !dirty,
    view,
    show: (change: Partial<EditorView>) => setView((now) => ({ ...now, ...change })),
    change: (edit: (now: Selection) => Selection) => {
      setJustSaved(false);
      set((now) => ({ held: inOrder(edit(new Set(now.held))) }));
    },
    discard,
    save,
  };
}

export type RoleEditing = ReturnType<typeof useRoleEditor>;

/** How many permissions are in only one of the two. */
function changesIn(now: readonly string[], before: readonly string[]): number {
  const all = new Set([...now, ...before]);
  return 2 * all.size - now.length - before.length;
}
