import type { PaymentMethod } from '@/client/register/sales';
import { notify } from '@/platform/notices';
import { peso } from '@/rules/fmt';

import { readAmount, type Payment } from './payment';

/** A checkout starts over. Whoever has a reference number has paid already, even if that payment wasn't added yet. */
export function tellDropped(payment: Omit<Payment, 'due'>, methods: readonly PaymentMethod[] = []): void {
  const { tenders, methodId, reference } = payment;
  const isPaid = methodId !== null && reference.trim() !== '';
  const typed = isPaid ? [{ methodId, amount: readAmount(payment) ?? 0 }] : [];
  const dropped = [...tenders, ...typed].map((paid) => {
    const method = methods.find(({ id }) => id === paid.methodId);
    return `${method?.name ?? 'Payment'} ${peso(paid.amount)}`;
  });
  if (dropped.length > 0) notify('info', 'The payment starts over', `Entered before: ${dropped.join(', ')}`, 10_000);
}
