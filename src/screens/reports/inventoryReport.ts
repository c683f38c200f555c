import Boxes from 'lucide-react-native/icons/boxes';
import CalendarClock from 'lucide-react-native/icons/calendar-clock';
import { useState } from 'react';

import { REPORTK } from '@/client/cache/queryKeys';
import {
  fetchExpiryRows,
  fetchStockRows,
  type ExpiryReportRow,
  type StockReportRow,
} from '@/client/reports/reportRows';
import { fetchInventorySummary, type InventorySummaryModel } from '@/client/reports/summaries';
import { useReport, useReportRows } from '@/client/reports/useReport';
import { moduleEnabled } from '@/client/session/access';
import { rowsAs, type ListQuery } from '@/kit/listing/listView';
import type { ReportPrint } from '@/printing/reports/printReport';
import { buildInventoryPrint } from '@/printing/reports/inventoryPrint';
import { counted, fmt, peso } from '@/rules/fmt';
import { grouped } from '@/rules/money';
import type { Page } from '@/rules/wire';

import { filterWords } from './filterWords';
import type { ReportDefinition, ShownReport } from './ReportDefinition';
import type { ReportModel, ReportRow, ReportSection, SectionState } from './ReportModel';
import { segsOf } from './segsOf';
import { useReportList } from './useReportList';

export const INVENTORY = {
  value: 'inventory',
  label: 'Inventory',
  icon: Boxes,
  ofPeriod: false,
  isOffered: (user) => moduleEnabled(user, 'inventory'),
  useReport: useInventory,
} as const satisfies ReportDefinition;

type InventoryMode = 'stock' | 'expiry';

function useInventory(shown: boolean): ShownReport {
  const [mode, setMode] = useState<InventoryMode>('stock');
  const stock = useReportList();
  const expiry = useReportList();
  const wanted = { search: stock.search, status: stock.filters.chip };
  const days = Number(expiry.filters.chip) || 30;
  const summary = useReport(REPORTK.inventory, fetchInventorySummary, shown);
  const levels = useReportRows('stock', { page: stock.page, ...wanted }, fetchStockRows, shown && mode === 'stock');
  const lots = useReportRows('expiry', { page: expiry.page, days }, fetchExpiryRows, shown && mode === 'expiry');
  const section = () =>
    mode === 'stock' ? stockSection(stock, levels, setMode) : expirySection(expiry, lots, setMode);
  // The title of an expiry report tells its days.
  const only = () => (mode === 'stock' ? filterWords(section()) : undefined);
  const print: ReportPrint = (header) => buildInventoryPrint({ mode, days, ...wanted }, { ...header, only: only() });
  if (!shown || !summary.data) return { summary, print };
  return { summary, model: inventoryReport(summary.data, [section()]), print };
}

export function inventoryReport(inventory: InventorySummaryModel, sections: readonly ReportSection[]): ReportModel {
  const { products, lowStock, outOfStock, nearExpiry, stockValue } = inventory;
  return {
    hero: { label: 'STOCK VALUE', value: peso(stockValue), sub: 'At cost, all warehouses' },
    minis: [
      { label: "TOTAL SKU'S", value: fmt.count(products), sub: 'Active products' },
      { label: 'LOW STOCK', value: fmt.count(lowStock), sub: 'At or below reorder', fg: 'warn' },
      { label: 'OUT OF STOCK', value: fmt.count(outOfStock), sub: 'Zero on hand', fg: 'bad' },
      { label: 'NEAR EXPIRY', value: fmt.count(nearExpiry), sub: 'Lots within 30 days', fg: 'warn' },
    ],
    splits: [
      {
        title: 'STOCK HEALTH',
        total: counted(products, 'SKU'),
        segs: segsOf(
          [
            // A server may count what is out as low, too.
            { label: 'In stock', raw: Math.max(0, products - lowStock - outOfStock), color: '#22C55E' },
            { label: 'Low stock', raw: lowStock, color: '#F59E0B' },
            { label: 'Out of stock', raw: outOfStock, color: '#EF4444' },
          ],
          products,
          (howMany) => counted(howMany, 'SKU'),
        ),
      },
    ],
    sections,
  };
}

/** Both lists of the inventory stand at one place. */
function modes(value: InventoryMode, onChange: (mode: InventoryMode) => void): ReportSection['modes'] {
  return {
    value,
    options: [
      { key: 'stock', label: 'Stock levels' },
      { key: 'expiry', label: 'Near expiry' },
    ],
    onChange: (mode) => onChange(mode === 'expiry' ? mode : 'stock'),
  };
}

const EMPTY = { title: 'Nothing to show', subtitle: 'No stock records match the current filters.' };

export function stockSection(
  list: SectionState,
  levels: ListQuery<Page<StockReportRow>>,
  onMode: (mode: InventoryMode) => void,
): ReportSection {
  return {
    key: 'inv',
    icon: Boxes,
    title: 'Stock levels',
    modes: modes('stock', onMode),
    list,
    query: rowsAs(levels, stockRow),
    search: 'Product or SKU…',
    cols: [2, 1.4, 1.4],
    chips: [
      { key: '', label: 'All' },
      { key: 'low', label: 'Low stock' },
      { key: 'out', label: 'Out of stock' },
    ],
    empty: EMPTY,
  };
}

export function expirySection(
  list: SectionState,
  lots: ListQuery<Page<ExpiryReportRow>>,
  onMode: (mode: InventoryMode) => void,
): ReportSection {
  return {
    key: 'inv',
    icon: CalendarClock,
    title: 'Near expiry',
    modes: modes('expiry', onMode),
    list,
    query: rowsAs(lots, expiryRow),
    chips: [
      { key: '', label: '≤ 30 days' },
      { key: '60', label: '≤ 60 days' },
      { key: '90', label: '≤ 90 days' },
    ],
    empty: EMPTY,
  };
}

const STOCK_STATES = {
  out: { pill: 'Out of stock', tone: 'danger' },
  low: { pill: 'Low stock', tone: 'warning' },
  ok: { pill: 'In stock', tone: 'success' },
} as const;

export function stockRow({ key, name, sku, warehouse, onHand, available, value, status }: StockReportRow): ReportRow {
  return {
    id: key,
    title: name,
    meta: [sku, warehouse].filter(Boolean).join(' · '),
    extra: `Avail ${quantity(available)} · ${peso(value)}`,
    value: `${quantity(onHand)} on hand`,
    valueTone: onHand === 0 ? 'danger' : undefined,
    ...STOCK_STATES[status],
  };
}

export function expiryRow({ id, name, lot, warehouse, remaining, expiry, daysLeft }: ExpiryReportRow): ReportRow {
  return {
    id,
    title: name,
    meta: [`Lot ${lot}`, warehouse].filter(Boolean).join(' · '),
    extra: `${daysLeft < 0 ? 'Expired' : 'Expires'} ${fmt.dateShort(expiry) || '—'}`,
    value: `${quantity(remaining)} left`,
    pill: daysLeft < 0 ? `Expired ${fmt.count(-daysLeft)}d ago` : `${counted(daysLeft, 'day')} left`,
    tone: daysLeft <= 30 ? 'danger' : daysLeft <= 60 ? 'warning' : 'muted',
  };
}

/** 1,234.5, with a true minus. */
function quantity(howMany: number): string {
  const [whole = '', decimals] = String(Number(Math.abs(howMany).toFixed(3))).split('.');
  return `${howMany < 0 ? '−' : ''}${grouped(whole)}${decimals ? `.${decimals}` : ''}`;
}
