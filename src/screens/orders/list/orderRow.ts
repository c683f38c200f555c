import ShoppingCart from 'lucide-react-native/icons/shopping-cart';

import type { OrderListRow } from '@/client/orders/orders';
import { capitalize } from '@/kit/detail/wording';
import type { Tone } from '@/kit/theme/tones';
import { fmt, peso } from '@/rules/fmt';

interface Look {
  label: string;
  tone: Tone;
}

export const ORDER_STATUS = new Map<string, Look>([
  ['pending', { label: 'Draft', tone: 'muted' }],
  ['confirmed', { label: 'Confirmed', tone: 'info' }],
  ['returned', { label: 'Returned', tone: 'warning' }],
  ['cancelled', { label: 'Cancelled', tone: 'danger' }],
]);

const PAYMENTS = new Map<string, Look>([
  ['paid', { label: 'Paid', tone: 'success' }],
  ['partial', { label: 'Partially paid', tone: 'warning' }],
  ['unpaid', { label: 'Unpaid', tone: 'muted' }],
]);

export function orderRow({ status, paymentStatus, customerName, no, orderDate, invoiceNo, total }: OrderListRow) {
  const { label, tone } = ORDER_STATUS.get(status) ?? { label: capitalize(status), tone: 'muted' };
  const payment = status === 'cancelled' ? undefined : PAYMENTS.get(paymentStatus);
  return {
    icon: ShoppingCart,
    tone,
    title: customerName ?? 'Walk-in',
    meta: [no, fmt.dateShort(orderDate), invoiceNo].filter(Boolean).join(' · '),
    extra: payment?.label,
    extraTone: payment?.tone,
    value: peso(total),
    pill: label,
  };
}
