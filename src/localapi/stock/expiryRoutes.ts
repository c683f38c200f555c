import { inTransaction } from '@/devicedb/inTransaction';
import { requirePermission } from '@/localapi/core/guards';
import { numberFrom } from '@/localapi/core/numberFrom';
import { firstParam, trimmed } from '@/localapi/core/params';
import { readPage } from '@/localapi/core/readPage';
import { invalid, ok } from '@/localapi/core/replies';
import { requestId } from '@/localapi/core/requestId';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { WAREHOUSE } from '@/localapi/core/wire';
import { requireApprover } from '@/localapi/people/approvers';
import type { ExpiringLotRecord, ExpirySummary } from '@/rules/records/StockRecords';
import { roundQty } from '@/rules/roundQty';

import { approveDisposalTx, declineDisposalTx, requestDisposalTx, type DisposalReason } from './disposals';
import { expiringLotsSql } from './expiringLots';
import { todayKey } from './lots';

/**
 * What each filter lists and the summary counts. The ranges overlap: a critical lot also counts as one to warn about
 * and one to monitor.
 */
const BANDS = new Map([
  ['expired', 'days < 0'],
  ['critical', 'days BETWEEN 0 AND 7'],
  ['warning', 'days BETWEEN 0 AND 30'],
  ['monitor', 'days BETWEEN 0 AND 90'],
]);

/** What is stored for each reason that the screens offer. */
const STORED_REASONS = new Map<string, DisposalReason>([
  ['expired', 'expired'],
  ['near_expiry', 'expired'],
  ['damaged', 'damaged'],
  ['contaminated', 'damaged'],
  ['recalled', 'recalled'],
  ['other', 'other'],
]);

interface ExpiringLot {
  id: string;
  product_id: string;
  product_name: string;
  base_unit: string;
  lot_no: string;
  expiry_date: string;
  days: number;
  qty_remaining: number;
  has_pending_disposal: number;
}

export function registerExpiry(router: Router): void {
  router.get('/inventory/expiry', listExpiringLots);
  router.post('/inventory/batches/:id/dispose', disposeOfLot);
  router.patch('/inventory/batches/:batch/disposals/:id/approve', approveDisposal);
  router.patch('/inventory/batches/:batch/disposals/:id/decline', declineDisposal);
}

async function listExpiringLots(context: RouteContext) {
  requirePermission(context, 'inventory.read');
  const { db, query } = context;
  const today = todayKey();
  const band = BANDS.get(firstParam(query.urgency) ?? '') ?? 'TRUE';
  const counts = [...BANDS].map(([name, days]) => `count(*) FILTER (WHERE ${days}) AS ${name}`);
  const [summary] = await db.all<ExpirySummary & { total: number }>(
    `SELECT count(*) FILTER (WHERE ${band}) AS total, ${counts.join(', ')},
      (SELECT count(DISTINCT batch_id) FROM batch_disposals WHERE status = 'pending') AS pending_approval
    FROM ${expiringLotsSql('?')} WHERE days <= 90`,
    [today],
  );
  const { total = 0, ...counted } = summary ?? {};
  const found = await readPage<ExpiringLot>(db, query, {
    total,
    params: [today],
    sql: `SELECT lots.id, lots.product_id, products.name AS product_name, base_unit, lot_no, expiry_date, days, qty_remaining,
      EXISTS (SELECT 1 FROM batch_disposals WHERE batch_id = lots.id AND status = 'pending') AS has_pending_disposal
    FROM ${expiringLotsSql('?')} lots JOIN products ON products.id = lots.product_id
    WHERE days <= 90 AND ${band}
    ORDER BY expiry_date, products.name COLLATE NOCASE, position
    LIMIT ? OFFSET ?`,
  });
  return { data: { ...found, data: found.data.map(expiringLotRecord) }, summary: counted };
}

async function disposeOfLot(context: RouteContext) {
  const actor = requirePermission(context, 'inventory.dispose');
  const { body, db, params } = context;
  const qty = roundQty(numberFrom(body.disposed_quantity) ?? 0);
  if (qty <= 0) invalid('disposed_quantity', 'Enter a quantity above zero.');
  const sent = trimmed(body.reason) ?? '';
  const reason = STORED_REASONS.get(sent) ?? invalid('reason', 'Pick a reason.');
  const note = [sent !== reason && `(${sent})`, trimmed(body.notes)].filter(Boolean).join(' ');
  const id = await requestId(context);
  const disposal = await inTransaction(db, (tx) =>
    requestDisposalTx(tx, { id, batchId: params.id ?? '', qty, reason, note, actor }),
  );
  const message = disposal.status === 'approved' ? 'Disposal recorded.' : 'Disposal request submitted for approval.';
  return ok({ message, data: disposal }, 201);
}

async function approveDisposal(context: RouteContext) {
  const decider = await requireApprover(context, 'inventory.approve_disposal');
  await context.db.transaction((tx) => approveDisposalTx(tx, context.params.id ?? '', decider));
  return { message: 'Disposal approved.' };
}

async function declineDisposal(context: RouteContext) {
  const decider = await requireApprover(context, 'inventory.approve_disposal');
  await context.db.transaction((tx) => declineDisposalTx(tx, context.params.id ?? '', decider));
  return { message: 'Disposal declined.' };
}

function expiringLotRecord(lot: ExpiringLot): ExpiringLotRecord {
  const { id, product_id, lot_no, expiry_date, days, qty_remaining } = lot;
  return {
    id,
    product_id,
    product: { id: product_id, name: lot.product_name, base_unit: lot.base_unit },
    lot_number: lot_no,
    batch_no: lot_no,
    expiry_date,
    days_until_expiry: days,
    urgency_level: urgencyLevel(days),
    remaining_quantity: qty_remaining,
    warehouse_id: WAREHOUSE.id,
    warehouse: { id: WAREHOUSE.id, name: WAREHOUSE.name },
    has_pending_disposal: lot.has_pending_disposal === 1,
  };
}

function urgencyLevel(days: number): string {
  if (days < 0) return 'expired';
  if (days <= 7) return 'critical';
  return days <= 30 ? 'warning' : 'monitor';
}
