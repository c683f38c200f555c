import { REPORTK } from '@/client/cache/queryKeys';
import { useFreshInSight } from '@/client/cache/useFreshInSight';
import { REPORT_FRESH_MS } from '@/client/reports/useReport';

import { AGING } from './agingReport';
import { CUSTOMERS } from './customersReport';
import { DISCOUNTS } from './discountsReport';
import { EXPENSES } from './expensesReport';
import { INVENTORY } from './inventoryReport';
import type { Period } from './period';
import type { ReportContext, ShownReport } from './ReportDefinition';
import { SALES } from './salesReport';

/** In the order of their tabs. */
export const REPORTS = {
  sales: SALES,
  expenses: EXPENSES,
  inventory: INVENTORY,
  aging: AGING,
  customers: CUSTOMERS,
  discounts: DISCOUNTS,
};

export type ReportTab = keyof typeof REPORTS;

/** Reads the report of the open tab, and keeps the filters of all tabs. */
export function useOnlineReport(tab: ReportTab, period: Period, options: Omit<ReportContext, 'period'>): ShownReport {
  const context = { ...options, period };
  useFreshInSight(REPORTK.all, REPORT_FRESH_MS);

  const reports: Record<ReportTab, ShownReport> = {
    sales: SALES.useReport(tab === 'sales', context),
    expenses: EXPENSES.useReport(tab === 'expenses', context),
    inventory: INVENTORY.useReport(tab === 'inventory'),
    aging: AGING.useReport(tab === 'aging', context),
    customers: CUSTOMERS.useReport(tab === 'customers', context),
    discounts: DISCOUNTS.useReport(tab === 'discounts', context),
  };
  return reports[tab];
}
