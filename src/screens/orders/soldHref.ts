import type { SoldOrder } from '@/client/orders/newOrder';

/** The page on which an order continues: its invoice, if it has one. Null if the reply named neither. */
export function soldHref({ orderId, invoiceId }: Pick<SoldOrder, 'orderId' | 'invoiceId'>) {
  if (invoiceId !== '') return `/online/invoice/${invoiceId}` as const;
  return orderId === '' ? null : (`/online/order/${orderId}` as const);
}
