import PiggyBank from 'lucide-react-native/icons/piggy-bank';

import type { ExpenseReportRow } from '@/client/reports/reportRows';
import type { ExpenseReportModel } from '@/client/reports/summaries';
import type { CardFigure } from '@/kit/charts/chartModels';
import { rowsAs, type ListQuery } from '@/kit/listing/listView';
import type { PickItem } from '@/kit/picker/searchItems';
import { counted, fmt, peso } from '@/rules/fmt';
import type { Page } from '@/rules/wire';

import type { ReportActions, ReportModel, ReportRow, ReportSection, SectionState } from './ReportModel';
import { kindsOf, sumOf } from './segsOf';

export function expensesReport(
  expenses: ExpenseReportModel,
  days: number,
  sections: readonly ReportSection[],
): ReportModel {
  return {
    hero: { label: 'TOTAL SPEND', value: peso(expenses.total), sub: 'Approved + pending expenses' },
    minis: [
      { label: 'PENDING', value: peso(expenses.pending), sub: 'Awaiting approval', fg: 'warn' },
      { label: 'APPROVED', value: fmt.count(expenses.approvedCount), sub: 'Expenses approved', fg: 'ok' },
      { label: 'AVERAGE / DAY', value: peso(expenses.avgPerDay), sub: `Over ${counted(days, 'day')}` },
      { label: 'VS PREVIOUS', sub: 'Previous period', ...changeOf(expenses.vsPrevious) },
    ],
    splits: [{ title: 'BY CATEGORY', total: peso(sumOf(expenses.categories)), segs: kindsOf(expenses.categories) }],
    sections,
  };
}

/** To spend more is nothing good. */
function changeOf(percent: number | null): Pick<CardFigure, 'value' | 'fg'> {
  if (percent === null) return { value: '—', fg: 'muted' };
  return { value: `${percent < 0 ? '▼' : '▲'} ${Math.abs(percent).toFixed(1)}%`, fg: percent > 0 ? 'bad' : 'ok' };
}

export function expensesSection(
  list: SectionState,
  expenses: ListQuery<Page<ExpenseReportRow>>,
  categories: readonly PickItem[],
  { openExpense }: ReportActions,
): ReportSection {
  return {
    key: 'exp',
    icon: PiggyBank,
    title: 'Expenses',
    list,
    query: rowsAs(expenses, (expense) => ({ ...expenseRow(expense), open: openExpense(expense.id) })),
    search: 'Reference or description…',
    selects: [
      {
        of: 'chip',
        label: 'Status',
        all: 'All statuses',
        options: ['pending', 'approved', 'rejected', 'paid'].map((id) => ({ id, label: STATES[id]?.pill ?? '' })),
      },
      { of: 'kind', label: 'Category', all: 'All categories', options: categories },
    ],
    empty: { title: 'No expenses found', subtitle: 'Nothing recorded for this range and status.' },
  };
}

const PENDING = { pill: 'Pending', tone: 'warning' } as const;
const STATES: Readonly<Record<string, Pick<ReportRow, 'pill' | 'tone'> | undefined>> = {
  pending: PENDING,
  approved: { pill: 'Approved', tone: 'success' },
  paid: { pill: 'Paid', tone: 'success' },
  rejected: { pill: 'Rejected', tone: 'danger' },
  voided: { pill: 'Voided', tone: 'danger' },
};

function expenseRow({ id, no, date, description, category, total, status }: ExpenseReportRow): ReportRow {
  return {
    id,
    title: description,
    meta: `${no} · ${fmt.dateShort(date) || '—'}`,
    extra: category,
    value: peso(total),
    valueTone: status === 'rejected' || status === 'voided' ? 'muted' : undefined,
    ...(STATES[status] ?? PENDING),
  };
}
