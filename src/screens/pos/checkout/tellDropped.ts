import type { PaymentMethod } from '@/client/register/sales';
import { notify, type NoticeType } from '@/platform/notices';
import { peso } from '@/rules/fmt';
import type { Pesos } from '@/rules/money';

import { isCash, readAmount, type Payment } from './payment';

const DROPPED_MS = 10_000;

type Dropped = Pick<Payment, 'tenders' | 'methodId' | 'amount'> & { shipping?: Pesos };

/**
 * For a checkout that starts over. If another method than cash was chosen, the customer may have paid already. An empty
 * text if nothing was entered.
 */
export function enteredBefore(
  { tenders, methodId, amount, shipping = 0 }: Dropped,
  methods: readonly PaymentMethod[] = [],
): string {
  const methodOf = (wanted: string) => methods.find(({ id }) => id === wanted);
  const isOther = methodId !== null && !isCash(methodOf(methodId));
  const chosen = isOther ? [{ methodId, amount: readAmount({ amount }) ?? 0 }] : [];
  const dropped = [...tenders, ...chosen].map(
    (paid) => `${methodOf(paid.methodId)?.name ?? 'Payment'} ${peso(paid.amount)}`,
  );
  if (shipping > 0) dropped.push(`Shipping ${peso(shipping)}`);
  return dropped.length > 0 ? `Entered before: ${dropped.join(', ')}` : '';
}

export function tellDropped(payment: Dropped, methods?: readonly PaymentMethod[]): void {
  const before = enteredBefore(payment, methods);
  if (before !== '') notify('info', 'The payment starts over', before, DROPPED_MS);
}

/** Why a checkout starts over stands in one notice with what was entered `before`: a later one can't cover half of it. */
export function tellWithDropped(type: NoticeType, title: string, text: string, before: string): void {
  if (before === '') notify(type, title, text);
  else notify(type, title, `${text}\n${before}`, DROPPED_MS);
}
