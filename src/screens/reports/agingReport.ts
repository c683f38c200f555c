import FileText from 'lucide-react-native/icons/file-text';

import { REPORTK } from '@/client/cache/queryKeys';
import { fetchAgingInvoices, type AgingReportRow } from '@/client/reports/reportRows';
import { fetchAgingReport, type AgingReportModel } from '@/client/reports/summaries';
import { useReport, useReportRows } from '@/client/reports/useReport';
import { capitalize } from '@/kit/detail/wording';
import { rowsAs, type ListQuery } from '@/kit/listing/listView';
import type { ReportPrint } from '@/printing/reports/printReport';
import { buildAgingPrint } from '@/printing/reports/agingPrint';
import { docNoun } from '@/rules/activeMode';
import { counted, fmt, peso } from '@/rules/fmt';
import type { Page } from '@/rules/wire';

import { filterWords } from './filterWords';
import type { ReportContext, ReportDefinition, ShownReport } from './ReportDefinition';
import type { ReportActions, ReportModel, ReportRow, ReportSection, SectionState } from './ReportModel';
import { agesOf, BUCKET_LABELS } from './segsOf';
import { sellsOnAccount } from './sellsOnAccount';
import { useReportList } from './useReportList';

export const AGING = {
  value: 'aging',
  label: 'Aging',
  icon: FileText,
  ofPeriod: false,
  isOffered: sellsOnAccount,
  useReport: useAging,
} as const satisfies ReportDefinition;

function useAging(shown: boolean, { actions }: ReportContext): ShownReport {
  const list = useReportList();
  const wanted = { search: list.search, bucket: list.filters.chip };
  const summary = useReport(REPORTK.aging, fetchAgingReport, shown);
  const documents = useReportRows('aging-rows', { page: list.page, ...wanted }, fetchAgingInvoices, shown);
  const section = () => agingSection(list, documents, actions);
  const print: ReportPrint = (header) => buildAgingPrint(wanted, { ...header, only: filterWords(section()) });
  if (!shown || !summary.data) return { summary, print };
  return { summary, model: agingReport(summary.data, [section()]), print };
}

const AGE_TONES = ['ok', 'warn', 'bad', 'bad'] as const;

export function agingReport({ total, buckets }: AgingReportModel, sections: readonly ReportSection[]): ReportModel {
  const noun = docNoun();
  const open = buckets.reduce((sum, { count }) => sum + count, 0);
  return {
    hero: { label: 'TOTAL OUTSTANDING', value: peso(total), sub: counted(open, `open ${noun}`), fg: 'warn' },
    minis: buckets.map(({ amount, count }, age) => ({
      label: BUCKET_LABELS[age]?.toUpperCase() ?? '',
      value: peso(amount),
      sub: counted(count, noun),
      fg: AGE_TONES[age],
    })),
    splits: [
      {
        title: 'AGING',
        total: peso(total),
        segs: agesOf(
          buckets.map(({ amount }) => amount),
          total,
        ),
      },
    ],
    sections,
  };
}

export function agingSection(
  list: SectionState,
  documents: ListQuery<Page<AgingReportRow>>,
  actions: ReportActions,
): ReportSection {
  const noun = docNoun();
  return {
    key: 'aging',
    icon: FileText,
    title: `Outstanding ${noun}s`,
    list,
    query: rowsAs(documents, (document) => ({ ...agingRow(document), open: openerOf(document.id, actions) })),
    search: `${capitalize(noun)} # or customer…`,
    chips: [
      { key: '', label: 'All' },
      { key: 'current', label: '0–30 days' },
      { key: 'days_31', label: '31–60 days' },
      { key: 'days_61', label: '61–90 days' },
      { key: 'over_90', label: '90+ days' },
    ],
    empty: { title: 'Nothing outstanding', subtitle: `No ${noun}s in this bucket.` },
  };
}

/** What is owed outside of documents has its customer for an id. */
const ACCOUNT = 'account:';

function openerOf(id: string, { openInvoice, openCustomer }: ReportActions) {
  return id.startsWith(ACCOUNT) ? openCustomer(id.slice(ACCOUNT.length)) : openInvoice(id);
}

const LATE_TONES = { current: 'success', days_31: 'warning', days_61: 'danger', over_90: 'danger' } as const;

export function agingRow(document: AgingReportRow): ReportRow {
  const { outstanding, total, daysOverdue } = document;
  return {
    id: document.id,
    title: document.customer,
    meta: `${document.invoiceNo} · Due ${fmt.dateShort(document.dueDate) || '—'}`,
    extra: outstanding < total ? `of ${peso(total)}` : '',
    value: peso(outstanding),
    pill: lateness(daysOverdue),
    tone: daysOverdue <= 0 ? 'muted' : LATE_TONES[document.bucket],
  };
}

function lateness(days: number): string {
  if (days === 0) return 'Due today';
  return days < 0 ? `Due in ${fmt.count(-days)}d` : `${fmt.count(days)}d overdue`;
}
