import PiggyBank from 'lucide-react-native/icons/piggy-bank';

import { EXPK, REPORTK } from '@/client/cache/queryKeys';
import { fetchExpenseCategories } from '@/client/expenses/expenseCategories';
import { fetchExpenseRows, type ExpenseReportRow } from '@/client/reports/reportRows';
import { fetchExpenseReport, type ExpenseReportModel } from '@/client/reports/summaries';
import { useReport, useReportRows } from '@/client/reports/useReport';
import { moduleEnabled } from '@/client/session/access';
import type { CardFigure } from '@/kit/charts/chartModels';
import { rowsAs, type ListQuery } from '@/kit/listing/listView';
import type { PickItem } from '@/kit/picker/searchItems';
import type { ReportPrint } from '@/printing/reports/printReport';
import { buildExpensesPrint } from '@/printing/reports/expensesPrint';
import { counted, fmt, peso } from '@/rules/fmt';
import type { Page } from '@/rules/wire';

import { choicesOf } from './choicesOf';
import { filterWords } from './filterWords';
import { dayCount } from './period';
import type { ReportContext, ReportDefinition, ShownReport } from './ReportDefinition';
import type { ReportActions, ReportModel, ReportRow, ReportSection, SectionState } from './ReportModel';
import { kindsOf, sumOf } from './segsOf';
import { useReportList } from './useReportList';

export const EXPENSES = {
  value: 'expenses',
  label: 'Expenses',
  icon: PiggyBank,
  ofPeriod: true,
  isOffered: (user) => moduleEnabled(user, 'expenses'),
  useReport: useExpenses,
} as const satisfies ReportDefinition;

function useExpenses(shown: boolean, { period, actions }: ReportContext): ShownReport {
  const { from, to } = period;
  const list = useReportList(period);
  const { page, search, filters } = list;
  const wanted = { search, status: filters.chip, categoryId: filters.kind };
  const summary = useReport(REPORTK.expenses(from, to), () => fetchExpenseReport(from, to), shown);
  const expenses = useReportRows('exp-rows', { from, to, page, ...wanted }, fetchExpenseRows, shown);
  const categories = useReport(EXPK.categories, fetchExpenseCategories, shown);
  const section = () => expensesSection(list, expenses, choicesOf(categories.data), actions);
  const print: ReportPrint = (header) =>
    buildExpensesPrint(from, to, wanted, { ...header, only: filterWords(section()) });
  if (!shown || !summary.data) return { summary, print };
  return { summary, model: expensesReport(summary.data, dayCount(period), [section()]), print };
}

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
