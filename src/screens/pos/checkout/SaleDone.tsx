import { replaceEqualDeep } from '@tanstack/react-query';
import type { Ref } from 'react';
import type { View } from 'react-native';
import { useStore, type StoreApi } from 'zustand';

import { fmt } from '@/rules/fmt';
import { timeLabel } from '@/rules/businessTime';
import type { PosTransaction } from '@/rules/records/PosTransaction';

import { DoneBody } from '@/kit/display/DoneBody';
import type { SaleMoney } from './payment';

interface SaleDoneProps {
  said: Ref<View>;
  recorded: StoreApi<PosTransaction | null>;
  /** Drawn before, so that a recorded sale has only its number to add. */
  expected: SaleMoney;
}

/** The sale as it was recorded. */
export function SaleDone({ said, recorded, expected }: SaleDoneProps) {
  const sale = useStore(recorded);
  const drawn = figures(expected);
  return (
    <DoneBody
      said={said}
      title={sale ? 'Sale complete' : ''}
      sub={sale ? `${sale.transaction_no} · ${timeLabel(sale.transacted_at)}` : ''}
      {...(sale ? replaceEqualDeep(drawn, figures(sale)) : drawn)}
    />
  );
}

function figures({ total_amount: total, change_given: change, cash_tendered: cash, payments }: SaleMoney) {
  const rows = [
    { label: 'Total', value: fmt.money(total) },
    ...payments.map((payment) => ({ label: payment.payment_method.name, value: fmt.money(payment.amount) })),
    ...(cash > 0 && change > 0 ? [{ label: 'Cash received', value: fmt.money(cash) }] : []),
  ];
  return { change, rows };
}
