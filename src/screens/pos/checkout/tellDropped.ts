import type { PaymentMethod } from '@/client/register/sales';
import { notify } from '@/platform/notices';
import { peso } from '@/rules/fmt';

import { isCash, readAmount, type Payment } from './payment';

type Dropped = Pick<Payment, 'tenders' | 'methodId' | 'amount'>;

/** A checkout starts over. If another method than cash was chosen, the customer may have paid already. */
export function tellDropped({ tenders, methodId, amount }: Dropped, methods: readonly PaymentMethod[] = []): void {
  const methodOf = (wanted: string) => methods.find(({ id }) => id === wanted);
  const isOther = methodId !== null && !isCash(methodOf(methodId));
  const chosen = isOther ? [{ methodId, amount: readAmount({ amount }) ?? 0 }] : [];
  const dropped = [...tenders, ...chosen].map(
    (paid) => `${methodOf(paid.methodId)?.name ?? 'Payment'} ${peso(paid.amount)}`,
  );
  if (dropped.length > 0) notify('info', 'The payment starts over', `Entered before: ${dropped.join(', ')}`, 10_000);
}
