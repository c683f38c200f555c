import type { SoldOrder } from '@/client/orders/newOrder';

/** Where an order goes on: with its invoice, if it has one. Null where the reply named neither. */
export function soldHref({ orderId, invoiceId }: Pick<SoldOrder, 'orderId' | 'invoiceId'>) {
  if (invoiceId !== '') return `/online/invoice/${invoiceId}` as const;
  return orderId === '' ? null : (`/online/order/${orderId}` as const);
}
