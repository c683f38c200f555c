import type { AppDbTx } from '@/devicedb/AppDb';
import { UserError } from '@/localapi/core/UserError';

/** A request is applied at once if the person who makes it may also approve it. */
export interface StockRequest {
  id: string;
  status: 'pending' | 'approved';
}

/** A requested change of stock. */
export interface AskedChange {
  id: string;
  productId: string;
  productName: string;
  lotNo: string | null;
  reason: string;
  note: string | null;
  status: string;
  requestedByName: string | null;
  createdAt: string;
}

export interface RequestFilter {
  status?: string | null;
  limit?: number;
}

/** The table of each kind of request, and its name in messages. */
const KINDS = {
  adjustment: { table: 'stock_adjustments', name: 'Adjustment' },
  disposal: { table: 'batch_disposals', name: 'Disposal' },
};

/** Newest first, with the `columns` that only this kind has. */
export async function listRequests<Asked extends AskedChange>(
  db: AppDbTx,
  kind: keyof typeof KINDS,
  columns: string,
  { status = null, limit = 100 }: RequestFilter = {},
): Promise<Asked[]> {
  return db.all(
    `SELECT asked.id, asked.product_id AS productId, products.name AS productName, lot_no AS lotNo, reason, note,
      status, users.name AS requestedByName, asked.created_at AS createdAt, ${columns}
    FROM ${KINDS[kind].table} asked
    JOIN products ON products.id = asked.product_id
    LEFT JOIN product_batches lots ON lots.id = batch_id
    LEFT JOIN users ON users.id = requested_by
    WHERE status = ifnull(?1, status)
    ORDER BY asked.created_at DESC, asked.rowid DESC LIMIT ?2`,
    [status, limit],
  );
}

/** Finds a request that is still undecided, and refuses any other. */
export async function findPending<Row extends { status: string }>(
  tx: AppDbTx,
  kind: keyof typeof KINDS,
  id: string,
): Promise<Row> {
  const { table, name } = KINDS[kind];
  const [request] = await tx.all<Row>(`SELECT * FROM ${table} WHERE id = ?`, [id]);
  if (!request) throw new UserError(`${name} not found.`);
  if (request.status !== 'pending') throw new UserError(`Already ${request.status}.`);
  return request;
}
