import Users from 'lucide-react-native/icons/users';

import { REPORTK } from '@/client/cache/queryKeys';
import { fetchBalanceRows, type BalanceReportRow } from '@/client/reports/reportRows';
import { fetchBalanceSummary, type BalanceSummary } from '@/client/reports/summaries';
import { useReport, useReportRows } from '@/client/reports/useReport';
import { rowsAs, type ListQuery } from '@/kit/listing/listView';
import type { ReportPrint } from '@/printing/reports/printReport';
import { buildCustomersPrint } from '@/printing/reports/customersPrint';
import { docNoun } from '@/rules/activeMode';
import { counted, fmt, peso } from '@/rules/fmt';
import type { Page } from '@/rules/wire';

import { filterWords } from './filterWords';
import type { ReportContext, ReportDefinition, ShownReport } from './ReportDefinition';
import type { ReportActions, ReportModel, ReportRow, ReportSection, SectionState } from './ReportModel';
import { agesOf, shortPeso } from './segsOf';
import { sellsOnAccount } from './sellsOnAccount';
import { useReportList } from './useReportList';

export const CUSTOMERS = {
  value: 'customers',
  label: 'Customers',
  icon: Users,
  ofPeriod: false,
  isOffered: sellsOnAccount,
  useReport: useCustomers,
} as const satisfies ReportDefinition;

function useCustomers(shown: boolean, { actions }: ReportContext): ShownReport {
  const list = useReportList();
  const { page, search } = list;
  const summary = useReport(REPORTK.balances, fetchBalanceSummary, shown, 0);
  const customers = useReportRows('bal-rows', { page, search }, fetchBalanceRows, shown, 0);
  const debtors = useReportRows('bal-rows', { page: 1, search: '' }, fetchBalanceRows, shown, 0);
  const section = () => customersSection(list, customers, actions);
  const print: ReportPrint = (header) => buildCustomersPrint({ search }, { ...header, only: filterWords(section()) });
  if (!shown || !summary.data) return { summary, print };
  return { summary, model: customersReport(summary.data, debtors.data?.rows ?? [], [section()]), print };
}

export function customersReport(
  { total, customers, buckets }: BalanceSummary,
  /** Those of the first page, whatever is searched. */
  debtors: readonly BalanceReportRow[],
  sections: readonly ReportSection[],
): ReportModel {
  const [current = 0, , , over90 = 0] = buckets;
  const largest = largestOf(debtors);
  return {
    hero: {
      label: 'TOTAL OUTSTANDING',
      value: peso(total),
      sub: `${counted(customers, 'customer')} with a balance`,
      fg: 'warn',
    },
    minis: [
      { label: 'CUSTOMERS', value: fmt.count(customers), sub: `With open ${docNoun()}s` },
      { label: 'CURRENT (0–30)', value: peso(current), sub: 'Not yet late', fg: 'ok' },
      { label: 'OVER 90 DAYS', value: peso(over90), sub: 'Chase first', fg: 'bad' },
      { label: 'LARGEST BALANCE', value: largest ? peso(largest.total) : '—', sub: largest?.name },
    ],
    splits: [{ title: 'BALANCE BY AGE', total: peso(total), segs: agesOf(buckets, total) }],
    sections,
  };
}

/** The first of equal ones. */
export function largestOf<Row extends { total: number }>(rows: readonly Row[]): Row | undefined {
  return rows.reduce<Row | undefined>((most, row) => (row.total > (most?.total ?? 0) ? row : most), undefined);
}

export function customersSection(
  list: SectionState,
  customers: ListQuery<Page<BalanceReportRow>>,
  { openCustomer }: ReportActions,
): ReportSection {
  return {
    key: 'cust',
    icon: Users,
    title: 'Customers with balance',
    list,
    query: rowsAs(customers, (customer) => ({
      ...balanceRow(customer),
      open: customer.customerId === null ? undefined : openCustomer(customer.customerId),
    })),
    search: 'Customer name or #…',
    empty: { title: 'No outstanding balances', subtitle: 'No customer matches that search.' },
  };
}

export function balanceRow({ key, name, no, phone, total, buckets }: BalanceReportRow): ReportRow {
  return { id: key, title: name, meta: [no, phone].filter(Boolean).join(' · '), value: peso(total), ...ageOf(buckets) };
}

/** How late the oldest part of a balance is. */
function ageOf([, days31 = 0, days61 = 0, over90 = 0]: readonly number[]): Pick<ReportRow, 'pill' | 'tone'> {
  if (over90 > 0) return { pill: `90+ ${shortPeso(over90)}`, tone: 'danger' };
  if (days61 > 0) return { pill: `61–90 ${shortPeso(days61)}`, tone: 'danger' };
  return days31 > 0 ? { pill: `31–60 ${shortPeso(days31)}`, tone: 'warning' } : { pill: 'Current', tone: 'success' };
}
