import { useState } from 'react';

import { fetchDiscountTypes } from '@/client/admin/discountTypes';
import { ADMINK, EXPK, REPORTK } from '@/client/cache/queryKeys';
import { useFreshInSight } from '@/client/cache/useFreshInSight';
import { fetchExpenseCategories } from '@/client/expenses/expenseCategories';
import { fetchSalesFeed } from '@/client/register/sales';
import type { ReportFilters } from '@/client/reports/ReportFilters';
import {
  fetchAgingInvoices,
  fetchArPayments,
  fetchBalanceRows,
  fetchDiscountReport,
  fetchExpenseRows,
  fetchExpiryRows,
  fetchSalesChart,
  fetchStockRows,
  type Grouping,
} from '@/client/reports/reportRows';
import {
  fetchAgingReport,
  fetchBalanceSummary,
  fetchExpenseReport,
  fetchInventorySummary,
  fetchSalesReport,
} from '@/client/reports/summaries';
import { REPORT_FRESH_MS, useReport, useReportRows } from '@/client/reports/useReport';
import type { PickItem } from '@/kit/picker/searchItems';

import { agingReport, agingSection } from './agingReport';
import { customersReport, customersSection } from './customersReport';
import { discountsReport, discountsSection } from './discountsReport';
import { expensesReport, expensesSection } from './expensesReport';
import { expirySection, inventoryReport, stockSection, type InventoryMode } from './inventoryReport';
import { dayCount, type Period } from './period';
import type { ReportActions, ReportModel, SectionState } from './ReportModel';
import { arSection, salesReport, salesSection } from './salesReport';
import { trendChart } from './trendChart';
import { reportFilters, useReportLists, type ReportLists } from './useReportLists';

export type ReportTab = 'sales' | 'expenses' | 'inventory' | 'aging' | 'customers' | 'discounts';

interface Options {
  tablet: boolean;
  /** The shop sells on account, and collects. */
  invoices: boolean;
  actions: ReportActions;
}

interface Context extends Options {
  period: Period;
  lists: ReportLists;
  filters: ReportFilters;
}

interface ShownReport {
  /** Reads what the tab can't do without. */
  summary: { error: unknown; refetch: () => unknown; dataUpdatedAt: number };
  /** Undefined until that has come. */
  model?: ReportModel;
}

/** Reads the report of the tab on show, and keeps what the lists of all tabs are narrowed down to. */
export function useOnlineReport(tab: ReportTab, period: Period, options: Options) {
  const lists = useReportLists(`${period.from} ${period.to}`);
  const [mode, setMode] = useState<InventoryMode>('stock');
  const filters = reportFilters(lists, mode);
  const context = { ...options, period, lists, filters };
  useFreshInSight(REPORTK.all, REPORT_FRESH_MS);

  const reports: Record<ReportTab, ShownReport> = {
    sales: useSales(tab === 'sales', context),
    expenses: useExpenses(tab === 'expenses', context),
    inventory: useInventory(tab === 'inventory', context, setMode),
    aging: useAging(tab === 'aging', context),
    customers: useCustomers(tab === 'customers', context),
    discounts: useDiscounts(tab === 'discounts', context),
  };
  return { ...reports[tab], filters };
}

function useSales(shown: boolean, { period, lists, tablet, invoices, actions }: Context): ShownReport {
  const { from, to } = period;
  const [grouping, onGroup] = useState<Grouping>('daily');
  const summary = useReport(REPORTK.sales(from, to), () => fetchSalesReport(from, to), shown);
  const expenses = useReport(REPORTK.expenses(from, to), () => fetchExpenseReport(from, to), shown);
  const trend = useReport(REPORTK.chart(from, to, grouping), () => fetchSalesChart(from, to, grouping), shown);
  const feed = useReportRows('feed', feedQuery(period, lists.tx), fetchSalesFeed, shown);
  const payments = useReportRows('ar', { ...period, ...placeOf(lists.ar) }, fetchArPayments, shown && invoices);
  if (!shown || !summary.data) return { summary };

  const chart = trendChart({ points: trend.data, days: dayCount(period), grouping, onGroup, tablet });
  const sections = [salesSection(lists.tx, feed, actions)];
  if (invoices) sections.push(arSection(lists.ar, payments, actions, tablet));
  return {
    summary,
    model: salesReport(
      { sales: summary.data, expenses: expenses.data, chart: trend.isError && !trend.data ? undefined : chart },
      sections,
    ),
  };
}

function useExpenses(shown: boolean, { period, lists, filters, actions }: Context): ShownReport {
  const { from, to } = period;
  const summary = useReport(REPORTK.expenses(from, to), () => fetchExpenseReport(from, to), shown);
  const query = { ...period, ...filters.exp, page: lists.exp.page };
  const expenses = useReportRows('exp-rows', query, fetchExpenseRows, shown);
  const categories = useReport(EXPK.categories, fetchExpenseCategories, shown);
  if (!shown || !summary.data) return { summary };
  const section = expensesSection(lists.exp, expenses, choicesOf(categories.data), actions);
  return { summary, model: expensesReport(summary.data, dayCount(period), [section]) };
}

function useInventory(
  shown: boolean,
  { lists: { stock, expiry }, filters }: Context,
  onMode: (mode: InventoryMode) => void,
): ShownReport {
  const { mode, days } = filters.inv;
  const summary = useReport(REPORTK.inventory, fetchInventorySummary, shown);
  const stockQuery = { ...placeOf(stock), status: stock.filters.chip };
  const levels = useReportRows('stock', stockQuery, fetchStockRows, shown && mode === 'stock');
  const lots = useReportRows('expiry', { page: expiry.page, days }, fetchExpiryRows, shown && mode === 'expiry');
  if (!shown || !summary.data) return { summary };
  const section = mode === 'stock' ? stockSection(stock, levels, onMode) : expirySection(expiry, lots, onMode);
  return { summary, model: inventoryReport(summary.data, [section]) };
}

function useAging(shown: boolean, { lists: { aging }, actions }: Context): ShownReport {
  const summary = useReport(REPORTK.aging, fetchAgingReport, shown);
  const query = { ...placeOf(aging), bucket: aging.filters.chip };
  const documents = useReportRows('aging-rows', query, fetchAgingInvoices, shown);
  if (!shown || !summary.data) return { summary };
  return { summary, model: agingReport(summary.data, [agingSection(aging, documents, actions)]) };
}

function useCustomers(shown: boolean, { lists: { cust }, actions }: Context): ShownReport {
  const summary = useReport(REPORTK.balances, fetchBalanceSummary, shown, 0);
  const customers = useReportRows('bal-rows', placeOf(cust), fetchBalanceRows, shown, 0);
  const debtors = useReportRows('bal-rows', { page: 1, search: '' }, fetchBalanceRows, shown, 0);
  if (!shown || !summary.data) return { summary };
  const section = customersSection(cust, customers, actions);
  return { summary, model: customersReport(summary.data, debtors.data?.rows ?? [], [section]) };
}

/** Its figures are those of the rows that are found. */
function useDiscounts(shown: boolean, { period, lists: { disc }, filters }: Context): ShownReport {
  const query = { ...period, ...filters.disc, page: disc.page };
  const report = useReportRows('discounts', query, fetchDiscountReport, shown);
  const types = useReport(ADMINK.discounts, fetchDiscountTypes, shown);
  if (!shown || !report.data) return { summary: report };
  const section = discountsSection(disc, report, types.isError ? null : choicesOf(types.data));
  return { summary: report, model: discountsReport(report.data.summary, dayCount(period), [section]) };
}

function choicesOf(kinds: readonly { id: string; name: string }[] = []): PickItem[] {
  return kinds.map(({ id, name }) => ({ id, label: name }));
}

function placeOf({ page, search }: SectionState) {
  return { page, search };
}

function feedQuery({ from, to }: Period, { page, search, filters: { chip } }: SectionState) {
  const isVoids = chip === 'voided';
  return {
    page,
    per_page: 25,
    from,
    to,
    voided: isVoids ? 'only' : 'exclude',
    search: search || undefined,
    source: isVoids ? undefined : chip || undefined,
  };
}
