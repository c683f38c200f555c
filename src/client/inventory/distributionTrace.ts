import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import { isObject } from '@/rules/jsonObject';
import type { BatchTrace } from '@/rules/records/DistributionRecord';
import { nameOf, num, record, rows, str } from '@/rules/wire';

import { mapDistRecord, type DistRecord } from './distribution';

/** A lot with all that went out of it. */
export interface BatchTraceModel {
  batchNo: string | null;
  lot: string | null;
  product: string;
  variant: string | null;
  genericName: string | null;
  /** What kind of goods it is, and from whom. */
  sub: string | null;
  expiry: string | null;
  supplier: string | null;
  warehouse: string | null;
  receivedDate: string | null;
  received: number;
  remaining: number;
  isActive: boolean;
  recalled: boolean;
  recallNotes: string | null;
  recalledAt: string | null;
  /** Oldest first. */
  records: DistRecord[];
}

export async function fetchBatchTrace(id: string): Promise<BatchTraceModel> {
  return mapBatchTrace((await api.get<unknown>(EP.DISTRIBUTION.LOT(id))).data);
}

export async function recallBatch(id: string, reason: string): Promise<void> {
  await api.post(EP.DISTRIBUTION.RECALL(id), { recall_notes: reason.trim() });
}

const BYTE_ORDER_MARK = '\uFEFF';

/** All records of a lot as a table for spreadsheets, up to and including a business day. */
export async function fetchBatchCsv(id: string, to: string): Promise<string> {
  const params = { format: 'csv', product_batch_id: id, from: '2000-01-01', to };
  const { data } = await api.get<string>(EP.DISTRIBUTION.REPORT, { params, responseType: 'text' });
  // Decoding a reply removes the byte-order mark, which spreadsheets need.
  return data.startsWith(BYTE_ORDER_MARK) ? data : BYTE_ORDER_MARK + data;
}

export function mapBatchTrace(wire: unknown): BatchTraceModel {
  const reply = record<BatchTrace>(wire);
  const batch = record(reply.batch);
  const product = record(batch.product);
  const recall = record(reply.recall);
  const genericName = str(product.generic_name);
  const supplier = str(batch.supplier);
  const batchNo = str(batch.batch_no);
  return {
    batchNo,
    lot: str(batch.lot_number) ?? batchNo,
    product: str(product.name) ?? 'Batch',
    variant: nameOf(batch.variant),
    genericName,
    sub: [genericName, str(batch.category_name), supplier].filter(Boolean).join(' · ') || null,
    expiry: str(batch.expiry_date),
    supplier,
    warehouse: nameOf(batch.warehouse),
    receivedDate: str(batch.received_date),
    received: num(batch.received_quantity),
    remaining: num(batch.remaining_quantity),
    isActive: batch.is_active !== false,
    recalled: isObject(reply.recall),
    recallNotes: str(recall.recall_notes),
    recalledAt: str(recall.recalled_at),
    records: rows(reply.distributions).map(mapDistRecord),
  };
}
