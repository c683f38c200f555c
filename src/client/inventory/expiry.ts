import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { underKey } from '@/client/http/underKey';
import { recordOf } from '@/client/http/recordOf';
import { newId } from '@/rules/newId';
import { readNumber } from '@/rules/readNumber';
import type { ExpiringLotRecord, ExpirySummary } from '@/rules/records/StockRecords';
import { nameOf, num, numOrNull, pageOf, record, str, text, type Page } from '@/rules/wire';

/**
 * How soon a lot expires. Each window includes the sooner ones, and the empty one includes all; only "expired" is
 * separate.
 */
export type ExpiryWindow = 'expired' | 'critical' | 'warning' | '';

/** A lot that has expired or soon will. */
export interface ExpiryEntry {
  id: string;
  product: string;
  /** Not every server names it. */
  unit: string | null;
  lot: string | null;
  /** A business day. */
  expiryDate: string | null;
  /** 0 on the last day, below it afterwards. */
  daysLeft: number | null;
  remaining: number;
  warehouseId: string | null;
  warehouse: string | null;
  pendingDisposal: boolean;
}

export interface ExpiryPage {
  page: Page<ExpiryEntry>;
  /** How many lots each window holds, and how many wait for a manager. */
  summary: Record<'expired' | 'critical' | 'warning' | 'pending', number>;
}

export const DISPOSAL_REASONS = [
  { value: 'expired', label: 'Expired' },
  { value: 'near_expiry', label: 'Near expiry' },
  { value: 'damaged', label: 'Damaged' },
  { value: 'contaminated', label: 'Contaminated' },
  { value: 'recalled', label: 'Recalled' },
  { value: 'other', label: 'Other' },
] as const;

export type DisposalReason = (typeof DISPOSAL_REASONS)[number]['value'];

/** How much of a lot is written off, as typed. */
export interface DisposalDraft {
  lot: ExpiryEntry;
  quantity: string;
  reason: DisposalReason;
  notes: string;
}

export async function fetchExpiry(urgency: ExpiryWindow, page: number): Promise<ExpiryPage> {
  const reply = record<{ data: unknown; summary: ExpirySummary }>(
    (await api.get<unknown>(EP.INVENTORY.EXPIRY, { params: { page, urgency: urgency || undefined } })).data,
  );
  const summary = record(reply.summary);
  return {
    page: pageOf(reply.data, mapExpiryBatch),
    summary: {
      expired: num(summary.expired),
      critical: num(summary.critical),
      warning: num(summary.warning),
      pending: num(summary.pending_approval),
    },
  };
}

/** Whether the stock has left the lot; otherwise the disposal waits for a manager. */
export async function requestDisposal(disposal: DisposalDraft, key = newId()): Promise<boolean> {
  const { lot, quantity, reason, notes } = disposal;
  if (lot.warehouseId === null) throw new Error('This batch has no warehouse.');
  const body = {
    disposed_quantity: readNumber(quantity, 0),
    reason,
    warehouse_id: lot.warehouseId,
    notes: notes.trim() || undefined,
  };
  const { data } = await api.post<unknown>(EP.INVENTORY.DISPOSE(lot.id), body, underKey(key));
  return recordOf<{ status: string }>(data).status === 'approved';
}

export function mapExpiryBatch(wire: unknown): ExpiryEntry {
  const lot = record<ExpiringLotRecord>(wire);
  const warehouse = record(lot.warehouse);
  return {
    id: text(lot.id),
    product: nameOf(lot.product) ?? 'Product',
    unit: str(record(lot.product).base_unit),
    lot: str(lot.lot_number) ?? str(lot.batch_no),
    expiryDate: str(lot.expiry_date)?.slice(0, 10) ?? null,
    daysLeft: numOrNull(lot.days_until_expiry),
    remaining: num(lot.remaining_quantity),
    warehouseId: str(lot.warehouse_id) ?? str(warehouse.id),
    warehouse: str(warehouse.name),
    pendingDisposal: lot.has_pending_disposal === true || lot.has_pending_disposal === 1,
  };
}
