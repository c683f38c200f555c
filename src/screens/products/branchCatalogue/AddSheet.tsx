import { useEffect } from 'react';

import { useBulkAssign } from '@/client/products/useBranchProducts';
import { useProductChoices } from '@/client/products/useProducts';
import { useDebouncedSearch } from '@/kit/listing/useDebouncedSearch';
import { PickSheet } from '@/kit/picker/PickSheet';
import { productCode } from '@/rules/productCode';

interface AddSheetProps {
  visible: boolean;
  onClose: () => void;
}

/** The backend does the search, because a catalogue may be far too long to choose from. */
export function AddSheet({ visible, onClose }: AddSheetProps) {
  const { search, setQ, clear } = useDebouncedSearch();
  const { data: products = [], isLoading, isPlaceholderData, error } = useProductChoices(search, visible);
  const assign = useBulkAssign();
  const { reset } = assign;
  // A late answer must not close the sheet that was opened again.
  useEffect(() => (visible ? reset : undefined), [visible, reset]);
  return (
    <PickSheet
      multi
      visible={visible}
      title="Add products to branch"
      confirmLabel="Add"
      busy={assign.isPending}
      // The last search may have found nothing.
      loading={isLoading || isPlaceholderData}
      error={error}
      items={products.map((product) => ({
        id: product.id,
        label: product.name,
        sub: [productCode(product), product.categoryName].filter(Boolean).join(' · '),
      }))}
      onSearch={(text) => (text === '' ? clear() : setQ(text))}
      onConfirm={(ids) => assign.mutate(ids, { onSuccess: onClose })}
      onClose={onClose}
    />
  );
}
