import { fetchDiscountReport } from '@/client/reports/reportRows';
import { fmt, peso } from '@/rules/fmt';

import { fetchAllPages, PER_PAGE } from './fetchAllPages';
import {
  n0,
  orDash,
  periodRange,
  reportDocument,
  sectionTitle,
  summary,
  sumOf,
  table,
  type ReportPrintHeader,
} from './reportDocument';

/** Every discount that was given in a period. */
export async function buildDiscountsPrint(
  from: string,
  to: string,
  filters: { search?: string; typeId?: string; source?: string },
  header: ReportPrintHeader,
): Promise<string> {
  const { first, rows, missing } = await fetchAllPages((page) =>
    fetchDiscountReport({ from, to, page, perPage: PER_PAGE, ...filters }),
  );
  const { total, uses, byType } = first.summary;
  return reportDocument({
    ...header,
    title: 'DISCOUNTS REPORT',
    period: periodRange(from, to),
    body: [
      sectionTitle('Summary'),
      summary([
        { label: 'Total Discounts', value: peso(total), bold: true },
        { label: 'Times Used', value: n0(uses) },
      ]),
      sectionTitle('By Discount Type'),
      table({
        rows: byType,
        totals: { label: 'TOTAL' },
        columns: [
          { label: 'Discount Type', width: 2.4, cell: ({ name }) => name },
          { label: 'Uses', width: 0.8, right: true, cell: (type) => n0(type.uses), total: n0(uses) },
          { label: 'Amount', width: 1.2, right: true, cell: ({ amount }) => peso(amount), total: peso(total) },
        ],
      }),
      sectionTitle('Discount Usage'),
    ],
    end: (below) =>
      table({
        rows,
        missing,
        below,
        totals: { label: 'TOTAL' },
        columns: [
          { label: 'Date', width: 1.5, whole: true, cell: ({ date }) => orDash(fmt.dateTime(date)) },
          { label: 'Reference', width: 1.1, whole: true, cell: ({ reference }) => reference },
          { label: 'Source', width: 0.7, whole: true, cell: ({ source }) => (source === 'order' ? 'Order' : 'POS') },
          { label: 'Customer', width: 1.4, cell: ({ customer }) => customer },
          { label: 'Applied To', width: 1.5, cell: ({ item }) => item ?? 'Whole transaction' },
          { label: 'Type', width: 1.2, cell: ({ type }) => type },
          {
            label: 'ID No.',
            width: 1,
            whole: true,
            cell: ({ idNumber }) => orDash(idNumber),
            total: `${n0(rows.length)} rows`,
          },
          {
            label: 'Discount',
            width: 1,
            right: true,
            cell: ({ amount }) => peso(amount),
            total: peso(sumOf(rows, 'amount')),
          },
        ],
      }),
  });
}
