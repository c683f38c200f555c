import { useState } from 'react';

import { possibleParents, type CategoryDraft, type CategoryModel } from '@/client/products/categories';
import { useDeleteCategory, useSaveCategory } from '@/client/products/useCategories';
import { useOffline } from '@/client/http/useOffline';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { Button } from '@/kit/controls/Button';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Field } from '@/kit/fields/Field';
import { Select } from '@/kit/fields/Select';
import { FormNumber } from '@/kit/form/FormNumber';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { PickSheet } from '@/kit/picker/PickSheet';
import { RecordForm } from '@/kit/records/RecordForm';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { digits } from '@/rules/digits';

const PLACE = 'Inventory · Categories';
const TOP_LEVEL = 'None (top level)';

interface CategoryFormProps {
  start: CategoryDraft;
  categories: readonly CategoryModel[];
  onClose: () => void;
}

export function CategoryForm({ start, categories, onClose }: CategoryFormProps) {
  const form = useForm({ start, errors: categoryErrors, write: useSaveCategory(), onSaved: onClose });
  const [picking, setPicking] = useState(false);
  const mayDelete = useTerminalAuth(({ user }) => userHasPermission(user, 'categories.delete'));
  const offline = useOffline();
  const remove = useDeleteCategory();
  const { confirm, confirmSheet } = useConfirm();
  const { id, parentId, isActive } = form.draft;
  const parents = possibleParents(id, categories);
  const hasChildren = categories.some((category) => category.parentId !== null && category.parentId === id);

  const askToDelete = (categoryId: string) =>
    confirm({
      title: 'Delete Category',
      subtitle: PLACE,
      message: `Delete “${start.name}”? It can only be deleted when it has no products or sub-categories.`,
      confirmLabel: 'Delete',
      onConfirm: () => remove.mutate(categoryId, { onSuccess: leave }),
    });
  const leave = () => {
    form.discard();
    onClose();
  };

  return (
    <RecordForm form={form} title={id === undefined ? 'New category' : 'Edit category'} place={PLACE} onClose={onClose}>
      <FormText req form={form} name="name" label="Name" maxLength={255} />
      <FormText form={form} name="description" label="Description" placeholder="Optional" />
      <Field label="Parent" hint={hasChildren ? 'It has sub-categories, so it stays at the top level' : undefined}>
        <Select
          value={categories.find((category) => category.id === parentId)?.name ?? TOP_LEVEL}
          onPress={() => setPicking(true)}
        />
      </Field>
      <FormNumber form={form} name="sortOrder" label="Sort order" keyboardType="number-pad" shape={digits} />
      <SwitchRow label="Active" value={isActive} onChange={(on) => form.set({ isActive: on })} />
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
        value={parentId}
        onPick={(picked) => form.set({ parentId: picked })}
        onClose={() => setPicking(false)}
      />
      {confirmSheet}
    </RecordForm>
  );
}

function categoryErrors({ name }: CategoryDraft) {
  return { name: name.trim() === '' ? '' : undefined };
}
