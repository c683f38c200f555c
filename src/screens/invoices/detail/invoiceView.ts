import { dueText, isOverdue } from '@/client/orders/invoiceRules';
import { shippingOf, type InvoiceDetail } from '@/client/orders/invoices';
import { lineDiscounts, orderGross } from '@/client/orders/orders';
import { titleCase } from '@/kit/detail/wording';
import type { Tone } from '@/kit/theme/tones';
import { daysBetween } from '@/rules/businessTime';
import { counted, fmt } from '@/rules/fmt';

const STATUS_TONES: Readonly<Record<string, Tone | undefined>> = {
  paid: 'success',
  void: 'danger',
  overdue: 'danger',
  partial: 'warning',
  draft: 'muted',
};

export function invoiceBadges(invoice: InvoiceDetail, today: string): { label: string; tone: Tone }[] {
  const status = isOverdue(invoice, today) ? 'overdue' : invoice.status;
  return [
    { label: titleCase(status), tone: STATUS_TONES[status] ?? 'info' },
    ...(invoice.voidStatus === 'pending' ? [{ label: 'Void Pending', tone: 'warning' as const }] : []),
  ];
}

interface InvoiceBalance {
  label: string;
  amount: number;
  tone?: 'color-text-muted' | 'color-success' | 'color-danger';
  dueText: string;
  /** The paid share of the total, from 0 to 1. */
  paidShare: number;
}

export function invoiceBalance(invoice: InvoiceDetail, today: string): InvoiceBalance {
  const { status, total, amountPaid, amountDue } = invoice;
  const common = {
    amount: amountDue,
    dueText: dueText(invoice, today),
    paidShare: total > 0 ? Math.min(1, amountPaid / total) : 0,
  };
  if (status === 'void') return { ...common, label: 'Voided amount', amount: total, tone: 'color-text-muted' };
  if (status === 'paid') return { ...common, label: 'Fully paid', tone: 'color-success' };
  return { ...common, label: 'Balance due', tone: isOverdue(invoice, today) ? 'color-danger' : undefined };
}

interface InvoiceFact {
  l: string;
  v: string | null;
  more?: string | null;
  bad?: boolean;
}

export function invoiceFacts(invoice: InvoiceDetail, today: string): InvoiceFact[] {
  const { issueDate, dueDate, branch, createdBy, orderNo, items } = invoice;
  const discounted = lineDiscounts(invoice) > 0 ? items.filter(({ discount }) => discount > 0).length : 0;
  return [
    { l: 'Issued', v: fmt.dateShort(issueDate), more: termsOf(invoice) },
    { l: 'Due', v: fmt.dateShort(dueDate), more: dueText(invoice, today), bad: isOverdue(invoice, today) },
    {
      l: 'Branch',
      v: branch && branch.name,
      more: discounted > 0 ? `${counted(discounted, 'line')} discounted` : createdBy && `by ${createdBy}`,
    },
    { l: 'Order', v: orderNo },
  ];
}

function termsOf({ issueDate, dueDate, terms }: InvoiceDetail): string | null {
  if (issueDate === null || dueDate === null) return terms && terms.replace('_', ' ');
  const days = daysBetween(issueDate, dueDate);
  if (days === 0) return 'Due on receipt';
  return days > 0 ? `Net ${days}` : null;
}

/** The sums that lead to the total, in pesos. */
export function invoiceTotals(invoice: InvoiceDetail): { l: string; v: number }[] {
  return [
    { l: 'Subtotal', v: orderGross(invoice) },
    ...[
      { l: 'Line discounts', v: -lineDiscounts(invoice) },
      { l: 'Order discount', v: -invoice.discountAmount },
      { l: 'Shipping', v: shippingOf(invoice) },
      { l: 'VAT (included)', v: invoice.taxAmount },
    ].filter(({ v }) => v !== 0),
  ];
}
