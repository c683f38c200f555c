import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { insertRow } from '@/devicedb/rows';
import { requirePermission } from '@/localapi/core/guards';
import { getOpenShiftId } from '@/localapi/core/openShift';
import { str } from '@/localapi/core/params';
import { notFound, ok } from '@/localapi/core/replies';
import { requestId } from '@/localapi/core/requestId';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { nextRefTx } from '@/localapi/core/sequences';
import { UserError } from '@/localapi/core/UserError';
import {
  restockReturnTx,
  returnableLine,
  returnedLineRow,
  soldLinesSql,
  totalRefund,
  valueReturn,
  type SoldLine,
} from '@/localapi/orders/returnedLines';
import { readReason, readReturnedItems, shownReason } from '@/localapi/orders/returnRequest';
import type { JsonObject } from '@/rules/jsonObject';
import { pesos } from '@/rules/money';
import { PERMISSIONS } from '@/rules/permissions';
import type { ReturnHistory, ReturnOutcome, SaleReturn } from '@/rules/records/ReturnRecord';

/** What a return's answer tells, as it is stored. */
interface ReturnRow {
  id: string;
  return_no: string;
  refund_amount: number;
}

const SOLD_LINES = soldLinesSql({
  lines: 'pos_transaction_items',
  document: 'transaction_id',
  returnedLines: 'pos_return_items',
  line: 'sale_item_id',
  returns: 'SELECT id FROM pos_returns WHERE sale_id = ?1',
});

export function registerSaleReturns(router: Router): void {
  router.get('/pos/transactions/:id/returnable-items', listReturnable);
  router.get('/pos/transactions/:id/returns', listReturns);
  router.post('/pos/transactions/:id/returns', returnGoods);
}

async function listReturnable(context: RouteContext) {
  requirePermission(context, 'pos.transactions.read');
  const { db, params } = context;
  const id = params.id ?? '';
  const sale = (await getSale(db, id)) ?? notFound('Sale');
  const lines = sale.status === 'completed' ? await db.all<SoldLine>(SOLD_LINES, [id]) : [];
  return { data: lines.map((line) => returnableLine(line)) };
}

async function listReturns(context: RouteContext): Promise<ReturnHistory<SaleReturn>> {
  requirePermission(context, 'pos.transactions.read');
  const { db, params } = context;
  const returns = await db.all<ReturnRow & { reason: string; created_at: string; items: string }>(
    `SELECT id, return_no, refund_amount, reason, created_at,
      (SELECT json_group_array(json_object('product_name', product_name, 'quantity_returned', qty))
        FROM (SELECT * FROM pos_return_items WHERE return_id = pos_returns.id ORDER BY rowid)) AS items
    FROM pos_returns WHERE sale_id = ?
    ORDER BY created_at DESC, rowid DESC`,
    [params.id ?? ''],
  );
  const total = returns.reduce((sum, { refund_amount: refund }) => sum + refund, 0);
  return {
    data: returns.map((row) => ({
      ...outcome(row),
      reason: shownReason(row.reason),
      requested_at: row.created_at,
      created_at: row.created_at,
      items: JSON.parse(row.items),
    })),
    summary: { return_count: returns.length, total_returned_value: pesos(total) },
  };
}

/** Pays back from the drawer. A request that comes again is answered with its return, and pays nothing more. */
async function returnGoods(context: RouteContext) {
  const user = requirePermission(context, PERMISSIONS.returnsProcess);
  const { body, db, params } = context;
  const id = await requestId(context);
  const made = await inTransaction(
    db,
    async (tx) =>
      (await getReturn(tx, id)) ?? (await returnGoodsTx(tx, body, { id, saleId: params.id, userId: user.id })),
  );
  return ok({ data: outcome(made) }, 201);
}

async function returnGoodsTx(
  tx: AppDbTx,
  body: JsonObject,
  { id, saleId = '', userId }: { id: string; saleId?: string; userId: string },
): Promise<ReturnRow> {
  const items = readReturnedItems(body, 'pos_transaction_item_id');
  const reason = readReason(body);
  const sale = await getSale(tx, saleId);
  if (!sale) throw new UserError('Sale not found.');
  if (sale.status !== 'completed') throw new UserError('A voided sale can’t take returns.');
  const returned = valueReturn(await tx.all<SoldLine>(SOLD_LINES, [saleId]), items, 'sale');

  const at = new Date().toISOString();
  const made = { id, return_no: await nextRefTx(tx, 'RET'), refund_amount: totalRefund(returned) };
  await insertRow(tx, 'pos_returns', {
    ...made,
    sale_id: saleId,
    customer_id: sale.customer_id,
    shift_id: await getOpenShiftId(tx),
    reason,
    refund_method: 'cash',
    note: str(body.notes),
    processed_by: userId,
    created_at: at,
  });
  await Promise.all(
    returned.map((item) => {
      const { id: lineId, productName } = item.line;
      const row = { ...returnedLineRow(id, item), sale_item_id: lineId, product_name: productName };
      return insertRow(tx, 'pos_return_items', row);
    }),
  );
  await restockReturnTx(tx, returned, {
    referenceType: 'pos_transaction',
    referenceId: saleId,
    returnReferenceType: 'pos_return',
    returnReferenceId: id,
    note: `${made.return_no} · ${sale.transaction_no}`,
    at,
  });
  return made;
}

async function getSale(db: AppDbTx, id: string) {
  const [sale] = await db.all<{ transaction_no: string; status: string; customer_id: string | null }>(
    'SELECT transaction_no, status, customer_id FROM pos_transactions WHERE id = ?',
    [id],
  );
  return sale ?? null;
}

async function getReturn(tx: AppDbTx, id: string): Promise<ReturnRow | null> {
  const [made] = await tx.all<ReturnRow>('SELECT id, return_no, refund_amount FROM pos_returns WHERE id = ?', [id]);
  return made ?? null;
}

function outcome({ id, return_no, refund_amount }: ReturnRow): ReturnOutcome {
  return { id, return_no, approval_status: 'approved', total_return_value: pesos(refund_amount) };
}
