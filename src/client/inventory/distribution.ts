import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import type { DistributionRecord } from '@/rules/records/DistributionRecord';
import { num, pageOf, record, str, text, type Page } from '@/rules/wire';

/** Goods that went to a recipient or came back from one, by lot. */
export interface DistRecord {
  id: string;
  /** Null for goods outside lots. */
  batchId: string | null;
  product: string;
  variant: string | null;
  lot: string | null;
  expiry: string | null;
  /** In the base unit; below zero for a return. */
  qty: number;
  unit: string | null;
  channel: string | null;
  recipient: string | null;
  customerId: string | null;
  license: string | null;
  contact: string | null;
  address: string | null;
  /** The number of the sale or order behind it. */
  reference: string | null;
  at: string | null;
  recalled: boolean;
}

export interface DistFilters {
  page: number;
  search?: string;
  channel?: string;
  categoryId?: string;
  /** Business days, both included. */
  from?: string;
  to?: string;
  recalledOnly?: boolean;
}

export interface DistCategory {
  id: string;
  name: string;
  /** How many records it has. */
  count: number;
}

/** In the order in which they are offered. */
export const CHANNEL_LABEL: ReadonlyMap<string, string> = new Map([
  ['order', 'Orders'],
  ['dispensing', 'Dispensing'],
  ['pos', 'POS'],
  ['transfer', 'Transfer'],
  ['return', 'Returns'],
  ['abc_session', 'ABC Vaccines'],
]);

/** What went to whom from all lots, the latest first. */
export async function fetchDistRecords(filters: DistFilters): Promise<Page<DistRecord>> {
  const { page, search, channel, categoryId, from, to, recalledOnly = false } = filters;
  const params = {
    per_page: 25,
    page,
    search: search || undefined,
    channel: channel || undefined,
    category_id: categoryId || undefined,
    from: from || undefined,
    to: to || undefined,
    recalled_only: recalledOnly ? 1 : undefined,
  };
  return pageOf((await api.get<unknown>(EP.DISTRIBUTION.RECORDS, { params })).data, mapDistRecord);
}

/** Those of which something was ever sold. */
export async function fetchDistCategories(): Promise<DistCategory[]> {
  return pageOf((await api.get<unknown>(EP.DISTRIBUTION.CATEGORIES)).data, (wire) => {
    const category = record<{ id: string; name: string; record_count: number }>(wire);
    return { id: text(category.id), name: str(category.name) ?? 'Category', count: num(category.record_count) };
  }).rows;
}

/** What a customer got and gave back, the latest first. */
export async function fetchCustomerDistribution(customerId: string, page: number): Promise<Page<DistRecord>> {
  const params = { page, per_page: 20 };
  return pageOf((await api.get<unknown>(EP.CUSTOMERS.DISTRIBUTION(customerId), { params })).data, mapDistRecord);
}

/** The way by which goods went, as people call it. */
export function distributionChannel(channel: string | null): string {
  return channel ? (CHANNEL_LABEL.get(channel) ?? channel) : '—';
}

export function mapDistRecord(wire: unknown): DistRecord {
  const row = record<DistributionRecord>(wire);
  return {
    id: text(row.id),
    batchId: text(row.product_batch_id) || null,
    product: str(row.product_name) ?? 'Product',
    variant: str(row.variant_name),
    lot: str(row.lot_number),
    expiry: str(row.expiry_date),
    qty: num(row.quantity),
    unit: str(row.unit),
    channel: str(row.channel),
    recipient: str(row.recipient_name),
    customerId: text(row.customer_id) || null,
    license: str(row.recipient_license_no),
    contact: str(row.recipient_contact),
    address: str(row.recipient_address),
    reference: str(row.reference_no),
    at: str(row.distributed_at),
    recalled: Boolean(row.is_recalled),
  };
}
