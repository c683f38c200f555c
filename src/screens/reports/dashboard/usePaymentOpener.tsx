import { useState, type ReactNode } from 'react';

import { mapCollection, type Collection } from '@/client/customers/payments';
import { PaymentDrawer } from '@/screens/customers/payments/PaymentDrawer';
import { useSees } from '@/shell/menu/useSees';

interface PaymentOpener {
  /** What a press does; nothing for who may not see payments. */
  openerOf: (paymentId: string | null, number: string | null) => (() => void) | undefined;
  drawer: ReactNode;
}

/** Opens payments that a card of the dashboard lists. */
export function usePaymentOpener(): PaymentOpener {
  const sees = useSees();
  const [row, setRow] = useState<Collection | null>(null);
  return {
    openerOf: (paymentId, number) => {
      if (paymentId === null || !sees('payments')) return undefined;
      return () => setRow(mapCollection({ payment_ids: [paymentId], collection_no: number }));
    },
    drawer: <PaymentDrawer row={row} onClose={() => setRow(null)} />,
  };
}
