import { branchProductDraft, type BranchProductModel } from '@/client/products/branchProducts';
import { useRemoveBranchProduct, useUpdateBranchProduct } from '@/client/products/useBranchProducts';
import { useOffline } from '@/client/http/useOffline';
import { Button } from '@/kit/controls/Button';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { FormMoney } from '@/kit/form/FormMoney';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { useConfirm } from '@/kit/sheets/useConfirm';
import { peso } from '@/rules/fmt';

import { priceErrors } from './priceErrors';

interface BranchPriceFormProps {
  product: BranchProductModel;
  onClose: () => void;
}

export function BranchPriceForm({ product, onClose }: BranchPriceFormProps) {
  const { id, name, defaultPrice } = product;
  const start = branchProductDraft(product);
  const form = useForm({ start, errors: priceErrors, write: useUpdateBranchProduct(), onSaved: onClose });
  const remove = useRemoveBranchProduct();
  const offline = useOffline();
  const { confirm, confirmSheet } = useConfirm();

  const askRemoval = () =>
    confirm({
      title: 'Remove Product',
      subtitle: 'Inventory · Branch Catalog',
      message: `“${name}” will no longer be sold at this branch.`,
      confirmLabel: 'Remove',
      onConfirm: () => remove.mutate(id, { onSuccess: leave }),
    });
  const leave = () => {
    form.discard();
    onClose();
  };

  return (
    <>
      <RecordForm form={form} title={name} place={`Default price ${peso(defaultPrice)}`} onClose={onClose}>
        <FormMoney atOnce form={form} name="price" label="Branch price" hint="Blank = use default" />
        <FormText form={form} name="notes" label="Notes" placeholder="Optional" />
        <SwitchRow
          label="Sold at this branch"
          value={form.draft.isActive}
          onChange={(on) => form.set({ isActive: on })}
        />
        <Button
          full
          variant="ghost"
          label="Remove from branch catalog"
          loading={remove.isPending}
          disabled={offline}
          onPress={askRemoval}
        />
      </RecordForm>
      {confirmSheet}
    </>
  );
}
