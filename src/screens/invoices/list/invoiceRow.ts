import FileText from 'lucide-react-native/icons/file-text';

import type { InvoiceListRow } from '@/client/orders/invoices';
import { capitalize } from '@/kit/detail/wording';
import type { Tone } from '@/kit/theme/tones';
import { fmt, peso } from '@/rules/fmt';

const TONES: Readonly<Record<string, Tone | undefined>> = {
  sent: 'warning',
  partial: 'warning',
  overdue: 'danger',
  paid: 'success',
};

export function invoiceRow({ status, customerName, invoiceNo, dueDate, amountDue, total }: InvoiceListRow) {
  return {
    icon: FileText,
    tone: TONES[status] ?? 'muted',
    title: customerName ?? 'Customer',
    meta: [invoiceNo, `due ${fmt.dateShort(dueDate) || '—'}`].filter(Boolean).join(' · '),
    value: peso(amountDue > 0 ? amountDue : total),
    pill: capitalize(status),
  };
}
