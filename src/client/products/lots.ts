import { allPages } from '@/client/http/allPages';
import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { putChanges, type Edited } from '@/client/http/putChanges';
import { daysBetween, phDayKey, type Instant } from '@/rules/businessTime';
import type { Pesos } from '@/rules/money';
import type { LotRecord } from '@/rules/records/ProductRecord';
import { nameOf, num, numOrNull, pageOf, record, str, text } from '@/rules/wire';

import type { StockTone } from './stockTone';

/** A lot of a product. */
export interface BatchModel {
  id: string;
  batchNo: string | null;
  lot: string | null;
  branch: string | null;
  received: string | null;
  expiry: string | null;
  remaining: number;
  receivedQty: number;
  costPerUnit: Pesos | null;
  isActive: boolean;
  reserved: boolean;
}

/** What can be corrected of a lot, and how much of it is there. */
export interface BatchDraft {
  id: string;
  lot: string;
  expiry: string;
  remaining: number;
}

export interface BatchStats {
  remaining: number;
  active: number;
  expiring30: number;
  expiredInStock: number;
}

/** Every lot, first expiry first. */
export async function fetchProductBatches(productId: string): Promise<BatchModel[]> {
  return allPages(async (page) => {
    const { data } = await api.get<unknown>(EP.PRODUCTS.BATCHES(productId), { params: { page, per_page: 100 } });
    return pageOf(data, mapBatch);
  });
}

export async function updateBatch(productId: string, draft: Edited<BatchDraft>): Promise<void> {
  const body = ({ lot, expiry }: BatchDraft) => ({ lot_number: lot.trim() || null, expiry_date: expiry || null });
  await putChanges(EP.PRODUCTS.BATCH(productId, draft.id), draft, body, { method: 'patch' });
}

function mapBatch(wire: unknown): BatchModel {
  const lot = record<LotRecord>(wire);
  return {
    id: text(lot.id),
    batchNo: str(lot.batch_no),
    lot: str(lot.lot_number),
    branch: nameOf(lot.branch),
    received: str(lot.received_date),
    expiry: str(lot.expiry_date),
    remaining: num(lot.remaining_quantity),
    receivedQty: num(lot.received_quantity),
    costPerUnit: numOrNull(lot.cost_per_unit),
    isActive: lot.is_active !== false,
    reserved: Boolean(lot.is_reserved),
  };
}

export function batchDraft({ id, lot, expiry, remaining }: BatchModel): BatchDraft {
  return { id, lot: lot ?? '', expiry: expiry?.slice(0, 10) ?? '', remaining };
}

/** Whole days from today's business day: 0 on the last day, below it afterwards. Null without a readable date. */
export function daysToExpiry(expiry: string | null, now: Instant = Date.now()): number | null {
  if (!expiry) return null;
  const days = daysBetween(phDayKey(now), expiry);
  return Number.isNaN(days) ? null : days;
}

export function batchStatus(lot: BatchModel, now?: Instant): { label: string; tone: StockTone } {
  const days = daysToExpiry(lot.expiry, now);
  if (!lot.isActive) return { label: 'Inactive', tone: 'none' };
  if (lot.remaining <= 0) return { label: 'Depleted', tone: 'none' };
  if (days === null || days > 90) return { label: 'Active', tone: 'ok' };
  if (days < 0) return { label: 'Expired', tone: 'out' };
  return { label: `Expires in ${days}d`, tone: days <= 30 ? 'out' : 'low' };
}

export function batchStats(lots: readonly BatchModel[], now: Instant = Date.now()): BatchStats {
  const stats = { remaining: 0, active: 0, expiring30: 0, expiredInStock: 0 };
  for (const { expiry, remaining, isActive } of lots) {
    stats.remaining += remaining;
    if (remaining <= 0) continue;
    const days = daysToExpiry(expiry, now);
    if (isActive && (days === null || days >= 0)) stats.active += 1;
    if (days !== null && days >= 0 && days <= 30) stats.expiring30 += 1;
    if (days !== null && days < 0) stats.expiredInStock += 1;
  }
  return stats;
}
