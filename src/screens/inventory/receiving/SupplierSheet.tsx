import type { Option } from '@/client/inventory/goodsReceipts';
import { useSuppliers } from '@/client/inventory/useReceiving';
import { useDebouncedSearch } from '@/kit/listing/useDebouncedSearch';
import { PickSheet } from '@/kit/picker/PickSheet';

interface SupplierSheetProps {
  visible: boolean;
  /** The id of the chosen supplier, or the empty text. */
  value: string;
  /** The first row, which stands for no choice. */
  none: string;
  onPick: (supplier: Option | null) => void;
  onClose: () => void;
}

/** The suppliers in use. The backend searches them: a shop may have more than one reply holds. */
export function SupplierSheet({ visible, value, none, onPick, onClose }: SupplierSheetProps) {
  const { search, setQ, clear } = useDebouncedSearch();
  const { data: suppliers = [], isLoading, isPlaceholderData, error } = useSuppliers(search);
  return (
    <PickSheet
      visible={visible}
      title="Supplier"
      value={value}
      allowNone={none}
      // The last search may have found nothing.
      loading={isLoading || isPlaceholderData}
      error={error}
      items={suppliers.map(({ id, name }) => ({ id, label: name }))}
      onSearch={(text) => (text === '' ? clear() : setQ(text))}
      onPick={(id) => onPick(suppliers.find((supplier) => supplier.id === id) ?? null)}
      onClose={onClose}
    />
  );
}
