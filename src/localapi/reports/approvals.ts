import type { AppDbTx } from '@/devicedb/AppDb';
import { listAdjustments } from '@/localapi/stock/adjustments';
import { listDisposals } from '@/localapi/stock/disposals';
import { type Centavos, pesos } from '@/rules/money';
import type { Permission } from '@/rules/permissions';

/** What every source tells of its requests. `path` is where the decision goes, `detail` the reason and more. */
interface Waiting {
  id: string;
  path: string;
  reference_no: string | null;
  description: string;
  detail: string | null;
  amount: Centavos | null;
  requested_by: string | null;
  requested_at: string | null;
}

interface Source {
  type: string;
  label: string;
  permission: Permission;
  approve: string;
  reject: string;
  list: (db: AppDbTx) => Promise<Waiting[]>;
}

const PENDING = { status: 'pending', limit: 500 };

const SOURCES: readonly Source[] = [
  {
    type: 'stock_adjustment',
    label: 'Stock adjustment',
    permission: 'inventory.approve_adjustment',
    approve: 'approve',
    reject: 'reject',
    list: async (db) =>
      (await listAdjustments(db, PENDING)).map(({ id, productName, delta, reason, lotNo, note, ...asked }) => ({
        id,
        path: `/inventory/adjustments/${id}`,
        reference_no: asked.adjustmentNo,
        description: `${productName}: ${delta > 0 ? '+' : ''}${delta}`,
        detail: joined(reason.replaceAll('_', ' '), lotNo && `lot ${lotNo}`, note),
        amount: null,
        requested_by: asked.requestedByName,
        requested_at: asked.createdAt,
      })),
  },
  {
    type: 'disposal',
    label: 'Batch disposal',
    permission: 'inventory.approve_disposal',
    approve: 'approve',
    reject: 'decline',
    list: async (db) =>
      (await listDisposals(db, PENDING)).map(({ id, productName, qty, reason, expiryDate, note, ...asked }) => ({
        id,
        path: `/inventory/batches/${asked.batchId}/disposals/${id}`,
        reference_no: asked.lotNo,
        description: `${productName}: dispose ${qty}`,
        detail: joined(reason, expiryDate && `exp ${expiryDate}`, note),
        amount: null,
        requested_by: asked.requestedByName,
        requested_at: asked.createdAt,
      })),
  },
  {
    type: 'expense_void',
    label: 'Expense void',
    permission: 'expenses.void.approve',
    approve: 'void-approve',
    reject: 'void-reject',
    list: (db) =>
      db.all(
        `SELECT expenses.id, '/expenses/' || expenses.id AS path, expense_no AS reference_no, description,
          void_reason AS detail, total_amount AS amount, users.name AS requested_by,
          ifnull(void_requested_at, expenses.created_at) AS requested_at
        FROM expenses LEFT JOIN users ON users.id = void_requested_by
        WHERE void_status = 'pending' AND status <> 'voided'`,
      ),
  },
  {
    type: 'pos_void',
    label: 'POS void',
    permission: 'pos.transactions.void.approve',
    approve: 'void-approve',
    reject: 'void-reject',
    list: (db) =>
      db.all(
        `SELECT sales.id, '/pos/transactions/' || sales.id AS path, transaction_no AS reference_no,
          'Void sale ' || transaction_no AS description, void_reason AS detail, total_amount AS amount,
          users.name AS requested_by, ifnull(void_requested_at, transacted_at) AS requested_at
        FROM pos_transactions sales LEFT JOIN users ON users.id = void_requested_by
        WHERE void_status = 'pending' AND status <> 'voided'`,
      ),
  },
  {
    type: 'order_return',
    label: 'Order return',
    permission: 'orders.return.approve',
    approve: 'approve',
    reject: 'reject',
    list: (db) =>
      db.all(
        `SELECT returns.id, '/orders/' || order_id || '/returns/' || returns.id AS path, return_no AS reference_no,
          'Order return' AS description, amount, users.name AS requested_by,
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
      ),
  },
];

/** Everything that waits for a manager, from all tables, oldest first, with the permission that deciding it needs. */
export async function pendingApprovals(db: AppDbTx) {
  const queue = await Promise.all(
    SOURCES.map(async (source) =>
      (await source.list(db)).map(({ path, amount, ...asked }) =>
        Object.assign(asked, {
          type: source.type,
          type_label: source.label,
          amount: amount === null ? null : pesos(amount),
          status: 'pending',
          approve_url: `${path}/${source.approve}`,
          reject_url: `${path}/${source.reject}`,
          permission: source.permission,
        }),
      ),
    ),
  );
  return queue.flat().sort((a, b) => (a.requested_at ?? '').localeCompare(b.requested_at ?? ''));
}

function joined(...parts: (string | null)[]): string {
  return parts.filter(Boolean).join(' · ');
}
