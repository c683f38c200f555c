import type { ReportFilters } from '@/client/reports/ReportFilters';
import { userDisplayName } from '@/client/session/access';
import { currentBranch } from '@/client/session/currentBranch';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { printHtml } from '@/printing/printHtml';
import { str } from '@/rules/wire';

import { buildAgingPrint } from './agingPrint';
import { buildCustomersPrint } from './customersPrint';
import { buildDiscountsPrint } from './discountsPrint';
import { buildExpensesPrint } from './expensesPrint';
import { buildInventoryPrint } from './inventoryPrint';
import type { ReportPrintHeader } from './reportDocument';
import { buildSalesPrint, fetchSalesPrintData } from './salesPrint';

/** What a person looks at, and wants on paper. */
export interface ReportInSight {
  report: keyof typeof BUILDERS;
  /** Business days, both whole. */
  period: { from: string; to: string };
  filters: ReportFilters;
}

type Builder = (inSight: Omit<ReportInSight, 'report'>, header: ReportPrintHeader) => Promise<string>;

const BUILDERS = {
  sales: async ({ period: { from, to } }, header) => buildSalesPrint(await fetchSalesPrintData(from, to), header),
  expenses: ({ period: { from, to }, filters }, header) => buildExpensesPrint(from, to, filters.exp, header),
  inventory: ({ filters }, header) => buildInventoryPrint(filters.inv, header),
  aging: ({ filters }, header) => buildAgingPrint(filters.aging, header),
  customers: ({ filters }, header) => buildCustomersPrint(filters.cust, header),
  discounts: ({ period: { from, to }, filters }, header) => buildDiscountsPrint(from, to, filters.disc, header),
} satisfies Record<string, Builder>;

/** Opens the print dialog with all that the report holds, not only the pages that were looked at. */
export async function printReport({ report, ...inSight }: ReportInSight): Promise<void> {
  await printHtml(await BUILDERS[report](inSight, headerNow()));
}

function headerNow(): ReportPrintHeader {
  const session = useTerminalAuth.getState();
  const { user } = session;
  return {
    company: user?.tenant.name,
    logo: str(user?.tenant.logo_url) ?? undefined,
    branch: currentBranch(session),
    userName: userDisplayName(user),
    printedAt: new Date().toISOString(),
  };
}
