import { replaceEqualDeep } from '@tanstack/react-query';
import type { Ref } from 'react';
import type { View } from 'react-native';
import { useStore, type StoreApi } from 'zustand';

import { soldTitle } from '@/client/orders/newOrder';
import { capitalize } from '@/kit/detail/wording';
import { DoneBody } from '@/kit/display/DoneBody';
import { docNoun } from '@/rules/activeMode';
import { fmt } from '@/rules/fmt';

import type { AccountReading } from './accountSale';
import type { RecordedOrder } from './recordOrder';

interface OrderDoneProps {
  said: Ref<View>;
  recorded: StoreApi<RecordedOrder | null>;
  customerName: string;
  /** Drawn in advance, so that a recorded order only has to add its number. */
  expected: AccountReading;
}

/** The order as it was recorded. */
export function OrderDone({ said, recorded, customerName, expected }: OrderDoneProps) {
  const order = useStore(recorded);
  const drawn = figures(expected, expected.total);
  return (
    <DoneBody
      said={said}
      title={order ? soldTitle(order) : ''}
      sub={customerName}
      {...(order ? replaceEqualDeep(drawn, figures(order.reading, order.total)) : drawn)}
    />
  );
}

function figures({ credit, paid, method, onAccount, change }: AccountReading, total: number) {
  const rows = [
    { label: `${capitalize(docNoun())} total`, value: fmt.money(total) },
    ...(credit > 0 ? [{ label: 'Credit notes', value: `−${fmt.money(credit)}`, tone: 'success' as const }] : []),
    ...(paid > 0 ? [{ label: `Paid now · ${method?.name ?? ''}`, value: fmt.money(paid) }] : []),
    { label: 'On account', value: fmt.money(onAccount) },
  ];
  return { change, rows };
}
