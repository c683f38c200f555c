import CircleDollarSign from 'lucide-react-native/icons/circle-dollar-sign';
import { useState } from 'react';

import type { CustomerAccount } from '@/client/customers/customers';
import type { Collection } from '@/client/customers/payments';
import { useCollections } from '@/client/customers/usePayments';
import { ListCard } from '@/kit/listing/ListCard';
import { useListState } from '@/kit/listing/useListState';
import { fmt, peso } from '@/rules/fmt';
import { PaymentDrawer } from '@/screens/customers/payments/PaymentDrawer';

/** What the customer has paid. */
export function PaymentsTab({ customer: { id } }: { customer: CustomerAccount }) {
  const list = useListState();
  const [opened, setOpened] = useState<Collection | null>(null);
  return (
    <>
      <ListCard
        list={list}
        query={useCollections(id, list.page)}
        row={paymentRow}
        onOpen={setOpened}
        count="payment"
        empty={{ title: 'No payments', subtitle: 'No payments have been recorded for this customer yet.' }}
      />
      <PaymentDrawer row={opened} onClose={() => setOpened(null)} />
    </>
  );
}

function paymentRow({ no, date, method, invoiceLabel, change, total, hasCheck }: Collection) {
  return {
    icon: CircleDollarSign,
    tone: 'success',
    title: no ?? 'Payment',
    meta: [fmt.dateShort(date), method, invoiceLabel === '—' ? '' : invoiceLabel].filter(Boolean).join(' · '),
    extra: change > 0 ? `change ${peso(change)}` : '',
    value: peso(total),
    valueTone: 'success',
    pill: hasCheck ? 'Check' : '',
    pillTone: 'info',
  } as const;
}
