import type { Expense } from '@/client/expenses/expenses';
import { fieldRows, toBadge } from '@/kit/display/drawerRecords';
import type { DrawerModel } from '@/kit/drawer/DrawerModel';
import type { Tone } from '@/kit/theme/tones';
import { fmt, peso } from '@/rules/fmt';

export const EXPENSE_STATUS: Readonly<Record<string, { label: string; tone: Tone } | undefined>> = {
  pending: { label: 'Pending', tone: 'warning' },
  approved: { label: 'Approved', tone: 'success' },
  rejected: { label: 'Rejected', tone: 'danger' },
  paid: { label: 'Paid', tone: 'success' },
  voided: { label: 'Voided', tone: 'danger' },
};

/** An expense as its drawer shows it. */
export function expenseDetail(expense: Expense): DrawerModel {
  const { description, no, date, status, tax, total } = expense;
  const { label, tone } = EXPENSE_STATUS[status] ?? { label: status, tone: 'muted' };
  return {
    title: description || 'Expense',
    ref: no ?? '',
    date: fmt.dateShort(date),
    badges: label === '' ? [] : [toBadge(label, tone)],
    items: [],
    totals: [
      { k: 'Total', v: peso(total), big: true, tone: 'ok' },
      ...(tax === 0 ? [] : [{ k: 'Tax', v: peso(tax), small: true }]),
    ],
    sections: [{ rows: fieldRows(fieldsOf(expense)) }],
  };
}

function fieldsOf(expense: Expense) {
  const { approvedAt, notes, rejectionReason, voidReason, voidDecision } = expense;
  return [
    { l: 'Category', v: expense.category },
    { l: 'Vendor', v: expense.vendor },
    { l: 'Reference', v: expense.reference },
    { l: 'Payment', v: expense.method },
    { l: 'Source', v: sourceOf(expense, 'Till') ?? 'Outside till' },
    { l: 'Recorded by', v: expense.recordedBy },
    ...(approvedAt ? [{ l: 'Approved', v: fmt.dateTime(approvedAt) }] : []),
    ...(notes ? [{ l: 'Notes', v: notes }] : []),
    ...(rejectionReason ? [{ l: 'Rejection reason', v: rejectionReason }] : []),
    ...(voidReason ? [{ l: 'Void reason', v: voidReason }] : []),
    ...(voidDecision
      ? [{ l: voidDecision.approved ? 'Void approved by' : 'Void rejected by', v: voidDecision.by }]
      : []),
  ];
}

/** Says that the drawer paid, and in which shift if that is known. */
export function sourceOf({ fromTill, shiftNo }: Expense, till: string): string | null {
  return fromTill ? [till, shiftNo].filter(Boolean).join(' · ') : null;
}
