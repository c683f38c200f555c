import { useState } from 'react';

import type { ReportFilters } from '@/client/reports/ReportFilters';
import { useListState } from '@/kit/listing/useListState';

import type { InventoryMode } from './inventoryReport';
import type { SectionState } from './ReportModel';

const ALL = { chip: '', kind: '' };

export type ReportLists = ReturnType<typeof useReportLists>;

/** The search, filters and page of every list. They outlast a change of tab; a new period starts at the first page. */
export function useReportLists(period: string) {
  const lists = {
    tx: useListState(ALL),
    ar: useListState(ALL),
    exp: useListState(ALL),
    stock: useListState(ALL),
    expiry: useListState(ALL),
    aging: useListState(ALL),
    cust: useListState(ALL),
    disc: useListState(ALL),
  };
  const [shownPeriod, setShownPeriod] = useState(period);
  if (shownPeriod !== period) {
    setShownPeriod(period);
    for (const list of [lists.tx, lists.ar, lists.exp, lists.disc]) list.turnTo(1);
  }
  return lists;
}

/** As a print takes them. */
export function reportFilters(
  lists: Record<keyof ReportLists, Pick<SectionState, 'search' | 'filters'>>,
  mode: InventoryMode,
): ReportFilters {
  const { exp, stock, expiry, aging, cust, disc } = lists;
  return {
    exp: {
      status: exp.filters.chip || 'all',
      search: exp.search || undefined,
      categoryId: exp.filters.kind || undefined,
    },
    inv: {
      mode,
      search: (mode === 'stock' && stock.search) || undefined,
      status: stock.filters.chip || 'all',
      days: horizonOf(expiry.filters.chip),
    },
    aging: { search: aging.search || undefined, bucket: aging.filters.chip || 'all' },
    cust: { search: cust.search || undefined },
    disc: {
      search: disc.search || undefined,
      typeId: disc.filters.kind || undefined,
      source: disc.filters.chip || undefined,
    },
  };
}

/** Within how many days lots are listed that expire. */
function horizonOf(chip: string): number {
  return Number(chip) || 30;
}
