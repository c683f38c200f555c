import { useState } from 'react';

import type { PayableDoc } from '@/client/customers/payments';
import { PlaceContext } from '@/kit/form/leave';
import { DraftKeysContext } from '@/kit/form/useOwnKey';
import { useSheetPlace } from '@/kit/form/useSheetPlace';

import { CollectForm } from './CollectForm';
import type { CollectDraft } from './collection';

interface CollectPaymentSheetProps {
  visible: boolean;
  customerId: string;
  customerName: string;
  /** The customer's whole debt, if the caller knows it. */
  outstanding?: number;
  /** Collects the payment for this document only. */
  invoice?: PayableDoc;
  onClose: () => void;
}

/** Collects money from a customer with an account. Always opens empty. */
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
      {/* The form draws the sheet around itself, and has its key. */}
      <DraftKeysContext value={null}>
        <CollectForm {...payment} kept={kept} onClose={close} />
      </DraftKeysContext>
    </PlaceContext>
  );
}
