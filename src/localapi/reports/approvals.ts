import type { AppDbTx } from '@/devicedb/AppDb';
import { pesos } from '@/rules/money';

/** What every source reads of its requests. `path` is where the decision goes, `detail` the reason and more. */
interface RequestRow {
  id: string;
  path: string;
  reference_no: string | null;
  subject: string | null;
  qty: number | null;
  detail: string | null;
  amount: number | null;
  requested_by: string | null;
  requested_at: string | null;
}

const SOURCES = [
  {
    type: 'stock_adjustment',
    label: 'Stock adjustment',
    permission: 'inventory.approve_adjustment',
    approve: 'approve',
    reject: 'reject',
    describe: ({ subject, qty }: RequestRow) => `${subject}: ${Number(qty) > 0 ? '+' : ''}${qty}`,
    sql: `SELECT asked.id, '/inventory/adjustments/' || asked.id AS path, adjustment_no AS reference_no,
        products.name AS subject, delta AS qty, NULL AS amount, users.name AS requested_by,
        concat_ws(' · ', replace(reason, '_', ' '), 'lot ' || lot_no, nullif(note, '')) AS detail,
        asked.created_at AS requested_at
      FROM stock_adjustments asked
      JOIN products ON products.id = asked.product_id
      LEFT JOIN product_batches lots ON lots.id = batch_id
      LEFT JOIN users ON users.id = requested_by
      WHERE status = 'pending'
      ORDER BY asked.created_at DESC, asked.rowid DESC LIMIT 500`,
  },
  {
    type: 'disposal',
    label: 'Batch disposal',
    permission: 'inventory.approve_disposal',
    approve: 'approve',
    reject: 'decline',
    describe: ({ subject, qty }: RequestRow) => `${subject}: dispose ${qty}`,
    sql: `SELECT asked.id, '/inventory/batches/' || batch_id || '/disposals/' || asked.id AS path,
        lot_no AS reference_no, products.name AS subject, qty, NULL AS amount, users.name AS requested_by,
        concat_ws(' · ', reason, 'exp ' || nullif(expiry_date, ''), nullif(note, '')) AS detail,
        asked.created_at AS requested_at
      FROM batch_disposals asked
      JOIN products ON products.id = asked.product_id
      JOIN product_batches lots ON lots.id = batch_id
      LEFT JOIN users ON users.id = requested_by
      WHERE status = 'pending'
      ORDER BY asked.created_at DESC, asked.rowid DESC LIMIT 500`,
  },
  {
    type: 'expense_void',
    label: 'Expense void',
    permission: 'expenses.void.approve',
    approve: 'void-approve',
    reject: 'void-reject',
    describe: ({ subject }: RequestRow) => subject,
    sql: `SELECT expenses.id, '/expenses/' || expenses.id AS path, expense_no AS reference_no,
        description AS subject, NULL AS qty, total_amount AS amount, users.name AS requested_by, void_reason AS detail,
        ifnull(void_requested_at, expenses.created_at) AS requested_at
      FROM expenses LEFT JOIN users ON users.id = void_requested_by
      WHERE void_status = 'pending' AND status <> 'voided'`,
  },
  {
    type: 'pos_void',
    label: 'POS void',
    permission: 'pos.transactions.void.approve',
    approve: 'void-approve',
    reject: 'void-reject',
    describe: ({ reference_no }: RequestRow) => `Void sale ${reference_no}`,
    sql: `SELECT sales.id, '/pos/transactions/' || sales.id AS path, transaction_no AS reference_no,
        NULL AS subject, NULL AS qty, total_amount AS amount, users.name AS requested_by, void_reason AS detail,
        ifnull(void_requested_at, transacted_at) AS requested_at
      FROM pos_transactions sales LEFT JOIN users ON users.id = void_requested_by
      WHERE void_status = 'pending' AND status <> 'voided'`,
  },
  {
    type: 'order_return',
    label: 'Order return',
    permission: 'orders.return.approve',
    approve: 'approve',
    reject: 'reject',
    describe: () => 'Order return',
    sql: `SELECT returns.id, '/orders/' || order_id || '/returns/' || returns.id AS path, return_no AS reference_no,
        NULL AS subject, NULL AS qty, amount, users.name AS requested_by,
        concat_ws(' · ', replace(reason, '_', ' '), order_no, (
          SELECT group_concat(format('%.10g × %s', qty, product_name), ', ' ORDER BY back.rowid)
          FROM order_return_items back JOIN order_items ON order_items.id = order_item_id
          WHERE return_id = returns.id
        )) AS detail,
        returns.created_at AS requested_at
      FROM order_returns returns
      LEFT JOIN orders ON orders.id = order_id
      LEFT JOIN users ON users.id = processed_by
      WHERE returns.status = 'pending'`,
  },
] as const;

/** Everything that waits for a manager, whatever table it comes from, oldest first, with the permission to decide it. */
export async function pendingApprovals(db: AppDbTx) {
  const queue = await Promise.all(
    SOURCES.map(async (source) => {
      const rows = await db.all<RequestRow>(source.sql);
      return rows.map((row) => ({
        type: source.type,
        type_label: source.label,
        id: row.id,
        reference_no: row.reference_no,
        description: source.describe(row),
        detail: row.detail,
        amount: row.amount === null ? null : pesos(row.amount),
        requested_by: row.requested_by,
        requested_at: row.requested_at,
        status: 'pending',
        approve_url: `${row.path}/${source.approve}`,
        reject_url: `${row.path}/${source.reject}`,
        permission: source.permission,
      }));
    }),
  );
  return queue.flat().sort((a, b) => compare(a.requested_at ?? '', b.requested_at ?? ''));
}

function compare(a: string, b: string): number {
  if (a === b) return 0;
  return a < b ? -1 : 1;
}
