import CircleDollarSign from 'lucide-react-native/icons/circle-dollar-sign';
import { useState } from 'react';

import type { Collection } from '@/client/customers/payments';
import { usePaymentCollections } from '@/client/customers/usePayments';
import { FilterDates } from '@/kit/listing/FilterDates';
import { FilterSelect } from '@/kit/listing/FilterSelect';
import { ListPage } from '@/kit/listing/ListPage';
import { rangeLabel } from '@/kit/listing/rangeLabel';
import { useListState } from '@/kit/listing/useListState';
import { fmt, peso } from '@/rules/fmt';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { PaymentDrawer } from './PaymentDrawer';

/** All other methods count as the empty choice. */
const TYPES = [{ id: 'checks', label: 'Check payments' }];

/** The payments of customers with an account. */
export function OnlinePaymentsScreen() {
  const list = useListState({ type: '', from: '', to: '' });
  const { type, from, to } = list.filters;
  const payments = usePaymentCollections({ checks: type !== '', search: list.search, from, to, page: list.page });
  const [opened, setOpened] = useState<Collection | null>(null);

  return (
    <OnlineScreen title="Payments">
      <ListPage
        desc="Collections received from customers"
        list={list}
        query={payments}
        search={{ placeholder: 'Search collection, customer, check no.' }}
        filters={
          <>
            <FilterSelect list={list} of="type" label="Type" all="All payments" options={TYPES} />
            <FilterDates list={list} />
          </>
        }
        tags={[
          { label: TYPES.find(({ id }) => id === type)?.label ?? '', of: ['type'] },
          { label: rangeLabel(from, to), of: ['from', 'to'] },
        ]}
        row={paymentRow}
        cols={[1.6, 2.4, 0]}
        onOpen={setOpened}
        count="payment"
        empty={{ title: 'No payments', subtitle: 'What customers pay on their accounts appears here.' }}
        noMatch={{ title: 'No payments', subtitle: 'Widen the date range or clear a filter.' }}
      />
      <PaymentDrawer row={opened} onClose={() => setOpened(null)} />
    </OnlineScreen>
  );
}

function paymentRow({ customer, no, date, method, invoiceLabel, total, hasCheck }: Collection) {
  return {
    icon: CircleDollarSign,
    tone: 'success',
    title: customer ?? 'Customer',
    meta: [no, fmt.dateShort(date), method, invoiceLabel === '—' ? '' : invoiceLabel].filter(Boolean).join(' · '),
    value: peso(total),
    pill: hasCheck ? 'Check' : '',
    pillTone: 'info',
  } as const;
}
