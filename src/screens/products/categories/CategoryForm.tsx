import { useState } from 'react';

import type { CategoryModel } from '@/client/products/categories';
import { useDeleteCategory, useSaveCategory } from '@/client/products/useCategories';
import { useSyncStatus } from '@/client/register/useSyncStatus';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Button } from '@/kit/controls/Button';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Input } from '@/kit/fields/Input';
import { NumberInput } from '@/kit/fields/NumberInput';
import { Select } from '@/kit/fields/Select';
import { PickSheet } from '@/kit/picker/PickSheet';
import { RecordForm } from '@/kit/records/RecordForm';
import { Field } from '@/kit/fields/Field';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { digits } from '@/rules/digits';

import { categoryBody, possibleParents, type CategoryDraft } from './categoryDraft';

const PLACE = 'Inventory · Categories';
const TOP_LEVEL = 'None (top level)';

interface CategoryFormProps {
  initial: CategoryDraft;
  categories: readonly CategoryModel[];
  onClose: () => void;
}

export function CategoryForm({ initial, categories, onClose }: CategoryFormProps) {
  const [draft, setDraft] = useState(initial);
  const [picking, setPicking] = useState(false);
  const mayDelete = useTerminalAuth(({ user }) => userHasPermission(user, 'categories.delete'));
  const offline = useSyncStatus(({ online }) => !online);
  const write = useSaveCategory();
  const remove = useDeleteCategory();
  const { confirm, confirmSheet } = useConfirm();
  const { id } = draft;
  const set = (change: Partial<CategoryDraft>) => setDraft({ ...draft, ...change });
  const parents = possibleParents(id, categories);
  const hasChildren = categories.some(({ parentId }) => parentId !== null && parentId === id);

  const askToDelete = (categoryId: string) =>
    confirm({
      title: 'Delete Category',
      subtitle: PLACE,
      message: `Delete “${initial.name}”? It can only be deleted when it has no products or sub-categories.`,
      confirmLabel: 'Delete',
      onConfirm: () => remove.mutate(categoryId, { onSuccess: onClose }),
    });

  return (
    <RecordForm
      title={id === undefined ? 'New category' : 'Edit category'}
      place={PLACE}
      blocked={draft.name.trim() === ''}
      saving={write.isPending}
      onSave={() => write.mutate({ body: categoryBody(draft), id }, { onSuccess: onClose })}
      onClose={onClose}
    >
      <Field req label="Name">
        <Input maxLength={255} value={draft.name} onChangeText={(name) => set({ name })} />
      </Field>
      <Field label="Description">
        <Input placeholder="Optional" value={draft.description} onChangeText={(description) => set({ description })} />
      </Field>
      <Field label="Parent" hint={hasChildren ? 'It has sub-categories, so it stays at the top level' : undefined}>
        <Select
          value={categories.find((category) => category.id === draft.parentId)?.name ?? TOP_LEVEL}
          onPress={() => setPicking(true)}
        />
      </Field>
      <Field label="Sort order">
        <NumberInput
          keyboardType="number-pad"
          value={draft.sortOrder}
          shape={digits}
          onChangeText={(sortOrder) => set({ sortOrder })}
        />
      </Field>
      <SwitchRow label="Active" value={draft.isActive} onChange={(isActive) => set({ isActive })} />
      {id !== undefined && mayDelete && (
        <Button
          full
          variant="ghost"
          label="Delete category"
          loading={remove.isPending}
          disabled={offline}
          onPress={() => askToDelete(id)}
        />
      )}
      <PickSheet
        visible={picking}
        title="Parent category"
        allowNone={TOP_LEVEL}
        items={parents.map((parent) => ({ id: parent.id, label: parent.name }))}
        value={draft.parentId}
        onPick={(parentId) => set({ parentId })}
        onClose={() => setPicking(false)}
      />
      {confirmSheet}
    </RecordForm>
  );
}
