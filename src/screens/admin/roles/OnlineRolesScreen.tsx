import { useRouter } from 'expo-router';
import Shield from 'lucide-react-native/icons/shield';
import { useState } from 'react';

import { mayDeleteRoles, type RoleRow } from '@/client/admin/roles';
import { useDeleteRole, useRoleList } from '@/client/admin/useRoles';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import type { RecordAction } from '@/kit/records/RecordDrawer';
import { RecordList } from '@/kit/records/RecordList';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { counted } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { NEW_ROLE, NewRoleForm } from './NewRoleForm';
import { kindOf } from './roleKind';

const PLACE = 'Administration · Roles';

export function OnlineRolesScreen() {
  const router = useRouter();
  const mayUpdate = useTerminalAuth(({ user }) => userHasPermission(user, 'roles.update'));
  const mayDelete = useTerminalAuth(({ user }) => mayDeleteRoles(user));
  const roles = useRoleList();
  const remove = useDeleteRole();
  const [added, setAdded] = useState<typeof NEW_ROLE | null>(null);
  const edit = (id: string) => router.push({ pathname: '/online/roles/[id]', params: { id } });

  const actionsOf = (role: RoleRow): RecordAction[] => {
    const open: RecordAction = {
      key: 'open',
      label: mayUpdate && !role.isOwner ? 'Edit permissions' : 'View permissions',
      variant: 'primary',
      readOnly: true,
      onPress: () => edit(role.id),
    };
    if (!mayDelete || role.isSystem) return [open];
    return [
      {
        key: 'delete',
        label: 'Delete',
        variant: 'danger',
        question: { title: 'Delete Role', message: `Delete “${role.name}”? ${whoLoses(role)}` },
        onPress: () => remove.mutate(role.id),
      },
      open,
    ];
  };

  return (
    <OnlineScreen title="Roles">
      <RecordList
        desc="What each role can see and do"
        place={PLACE}
        add={{ label: 'New role', needs: 'roles.create', onPress: () => setAdded(NEW_ROLE) }}
        query={roles}
        search={{
          placeholder: 'Search roles',
          textOf: ({ name, description }) => `${name} ${description ?? ''}`,
        }}
        empty={{ title: 'No roles yet', subtitle: 'Create a role to group permissions.' }}
        cols={[1.2, 1.6, 0.8]}
        row={roleRow}
        detail={(role) => ({
          title: role.name,
          badges: [{ label: kindOf(role).label, tone: kindOf(role).badge }],
          rows: [
            { k: 'Description', v: role.description ?? '' },
            { k: 'Permissions', v: permissionsOf(role) },
            { k: 'Users', v: counted(role.usersCount, 'user') },
          ],
          actions: actionsOf(role),
        })}
      />
      <RecordSheet start={added} onChange={setAdded}>
        {(start, close) => <NewRoleForm start={start} place={PLACE} onCreated={edit} onClose={close} />}
      </RecordSheet>
    </OnlineScreen>
  );
}

function roleRow(role: RoleRow) {
  const { name, description, usersCount } = role;
  const { label, tone, iconTone } = kindOf(role);
  return {
    icon: Shield,
    tone: iconTone,
    title: name,
    meta: description ?? permissionsOf(role),
    extra: description === null ? '' : permissionsOf(role),
    value: counted(usersCount, 'user'),
    pill: label,
    pillTone: tone,
  };
}

function permissionsOf({ permissionIds }: RoleRow): string {
  return counted(permissionIds.length, 'permission');
}

function whoLoses({ usersCount }: RoleRow): string {
  if (usersCount === 0) return 'No users have this role.';
  return `${counted(usersCount, 'user')} with this role will lose their permissions.`;
}
