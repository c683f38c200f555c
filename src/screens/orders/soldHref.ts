import type { SoldOrder } from '@/client/orders/newOrder';
import type { Sees } from '@/shell/menu/useSees';

/**
 * The page on which an order continues: its invoice, if it has one. Null if the person may open neither, or the reply
 * named neither.
 */
export function soldHref({ orderId, invoiceId }: Pick<SoldOrder, 'orderId' | 'invoiceId'>, sees: Sees) {
  if (invoiceId !== '' && sees('invoices')) return `/online/invoice/${invoiceId}` as const;
  return orderId !== '' && sees('orders') ? (`/online/order/${orderId}` as const) : null;
}
