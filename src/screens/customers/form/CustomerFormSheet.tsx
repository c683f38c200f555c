import { nameDraft, NEW_CUSTOMER } from '@/client/customers/customerDraft';
import { useCustomerDraft } from '@/client/customers/useCustomers';
import { FreshRecordSheet } from '@/kit/records/FreshRecordSheet';

import { CustomerForm } from './CustomerForm';

interface CustomerFormSheetProps {
  visible: boolean;
  onClose: () => void;
  /** Called with the saved customer. */
  onCreated?: (id: string) => void;
  /** Undefined for a new customer. */
  customerId?: string;
  /** The name that somebody has already typed for the new customer. */
  initialName?: string;
}

/** Adds a customer, or changes one. */
export function CustomerFormSheet(props: CustomerFormSheetProps) {
  const { visible, onClose, onCreated, customerId, initialName = '' } = props;
  const known = useCustomerDraft(customerId ?? '', visible && customerId !== undefined);
  const fresh = {
    data: { ...NEW_CUSTOMER, ...nameDraft(initialName) },
    error: null,
    isFetching: false,
    refetch: known.refetch,
  };
  return (
    <FreshRecordSheet
      visible={visible}
      onClose={onClose}
      query={customerId === undefined ? fresh : known}
      title="Edit Customer"
      name="customer"
      maxHeight="94%"
    >
      {(start, close) => (
        <CustomerForm
          start={start}
          onSaved={(id) => {
            close();
            onCreated?.(id);
          }}
          onClose={close}
        />
      )}
    </FreshRecordSheet>
  );
}
