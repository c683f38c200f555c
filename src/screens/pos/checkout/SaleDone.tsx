import { replaceEqualDeep } from '@tanstack/react-query';
import type { Ref } from 'react';
import type { View } from 'react-native';
import { useStore, type StoreApi } from 'zustand';

import { fmt } from '@/rules/fmt';
import { timeLabel } from '@/rules/businessTime';

import { DoneBody } from '@/kit/display/DoneBody';
import type { SaleMoney } from './payment';
import type { SoldSale } from './SoldSale';

interface SaleDoneProps {
  said: Ref<View>;
  /** The sale is waiting on the device. */
  queued: boolean;
  recorded: StoreApi<SoldSale | null>;
  /** Drawn in advance, so that a recorded sale only has to add its number. */
  expected: SaleMoney;
}

/** The sale as it was recorded. */
export function SaleDone({ said, queued, recorded, expected }: SaleDoneProps) {
  const sale = useStore(recorded);
  const drawn = figures(expected, queued);
  return (
    <DoneBody
      said={said}
      title={sale ? 'Sale complete' : ''}
      sub={sale ? soldAs(sale, queued) : ''}
      {...(sale ? replaceEqualDeep(drawn, figures(sale, queued)) : drawn)}
    />
  );
}

function soldAs({ transaction_no: number, transacted_at: soldAt }: SoldSale, queued: boolean): string {
  return queued ? 'Queued offline · syncs when back online' : `${number} · ${timeLabel(soldAt)}`;
}

/** A queued sale has all of its cash as one payment already. */
function figures(sale: SaleMoney, queued: boolean) {
  const { total_amount: total, change_given: change, cash_tendered: cash, payments } = sale;
  const rows = [
    { label: 'Total', value: fmt.money(total) },
    ...payments.map((payment) => ({ label: payment.payment_method.name, value: fmt.money(payment.amount) })),
    ...(!queued && cash > 0 && change > 0 ? [{ label: 'Cash received', value: fmt.money(cash) }] : []),
  ];
  return { change, rows };
}
