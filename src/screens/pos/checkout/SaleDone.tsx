import { useStore, type StoreApi } from 'zustand';

import { fmt } from '@/rules/fmt';
import { timeLabel } from '@/rules/businessTime';
import type { PosTransaction } from '@/rules/PosTransaction';

import { DoneBody } from './DoneBody';

/** The sale as it was recorded. Its place is drawn before. */
export function SaleDone({ recorded }: { recorded: StoreApi<PosTransaction | null> }) {
  const sale = useStore(recorded);
  if (!sale) return <DoneBody title="" sub="" rows={[]} />;
  const { change_given: change, cash_tendered: cash } = sale;
  return (
    <DoneBody
      title="Sale complete"
      sub={`${sale.transaction_no} · ${timeLabel(sale.transacted_at)}`}
      change={change}
      rows={[
        { label: 'Total', value: fmt.money(sale.total_amount) },
        ...sale.payments.map((payment) => ({ label: payment.payment_method.name, value: fmt.money(payment.amount) })),
        ...(cash > 0 && change > 0 ? [{ label: 'Cash received', value: fmt.money(cash) }] : []),
      ]}
    />
  );
}
