import { useState } from 'react';

import type { PayableDoc } from '@/client/customers/payments';
import { PlaceContext } from '@/kit/form/leave';
import { useSheetPlace } from '@/kit/form/useSheetPlace';

import { CollectForm } from './CollectForm';
import type { CollectDraft } from './collection';

interface CollectPaymentSheetProps {
  visible: boolean;
  customerId: string;
  customerName: string;
  /** What the customer owes in all, where the opener knows it. */
  outstanding?: number;
  /** Takes the payment for this document alone. */
  invoice?: PayableDoc;
  onClose: () => void;
}

/** Takes money from a customer with an account. Each opening starts anew. */
export function CollectPaymentSheet({ visible, onClose, ...payment }: CollectPaymentSheetProps) {
  const [kept, setKept] = useState<CollectDraft | null>(null);
  const place = useSheetPlace('payment', (unsaved) => setKept(unsaved as CollectDraft));
  const close = () => {
    setKept(null);
    onClose();
  };
  if (!visible && !kept) return null;
  return (
    <PlaceContext value={place}>
      <CollectForm {...payment} kept={kept} onClose={close} />
    </PlaceContext>
  );
}
