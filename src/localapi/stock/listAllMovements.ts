import type { AppDbTx } from '@/devicedb/AppDb';
import { givenFilters } from '@/localapi/core/givenFilters';
import { likePattern, trimmed } from '@/localapi/core/params';
import type { Centavos } from '@/rules/money';

/** A row of the stock ledger, with the names of its product, lot and approver. */
export interface MovementEntry {
  id: string;
  productId: string;
  productName: string;
  type: string;
  /** In base units, negative for goods that left the stock. */
  qty: number;
  qtyBefore: number;
  qtyAfter: number;
  /** In centavos per base unit. */
  unitCost: Centavos;
  lotNo: string | null;
  referenceType: string | null;
  referenceId: string | null;
  note: string | null;
  transactedAt: string;
  /** Who approved it, if it needed an approval. */
  decidedBy: string | null;
}

interface MovementFilter {
  productId?: string;
  types?: readonly string[];
  /** Timestamps. Movements at `to` itself are left out. */
  from?: string;
  to?: string;
  /** Searches the product's name and the note. */
  search?: string;
  limit?: number;
  offset?: number;
}

/** Newest first. */
export async function listAllMovements(db: AppDbTx, filter: MovementFilter = {}): Promise<MovementEntry[]> {
  const { productId, types, from, to, limit = 50, offset = 0 } = filter;
  const search = trimmed(filter.search);
  const { where, params } = givenFilters([
    // This has to be the first condition, because it uses its value twice, as ?1.
    [
      "(note LIKE ?1 ESCAPE '!' OR product_id IN (SELECT id FROM products WHERE name LIKE ?1 ESCAPE '!'))",
      search && likePattern(search),
    ],
    ['product_id = ?', productId],
    ['type IN (SELECT value FROM json_each(?))', types && JSON.stringify(types)],
    ['transacted_at >= ?', from],
    ['transacted_at < ?', to],
  ]);
  return db.all(movementsSql(where), [...params, limit, offset]);
}

/** One page of the ledger, newest first. The other tables are only joined to its movements. */
export function movementsSql(where: string): string {
  return `SELECT moved.id, moved.product_id AS productId, products.name AS productName, moved.type, moved.qty,
      qty_before AS qtyBefore, qty_after AS qtyAfter, moved.unit_cost AS unitCost, lot_no AS lotNo,
      reference_type AS referenceType, reference_id AS referenceId, moved.note, moved.transacted_at AS transactedAt,
      users.name AS decidedBy
    FROM (
      SELECT rowid AS position, * FROM inventory_transactions WHERE ${where}
      ORDER BY transacted_at DESC, rowid DESC LIMIT ? OFFSET ?
    ) AS moved
    JOIN products ON products.id = moved.product_id
    LEFT JOIN product_batches lots ON lots.id = moved.batch_id
    LEFT JOIN stock_adjustments adjustments
      ON adjustments.id = moved.reference_id AND moved.reference_type = 'stock_adjustment'
    LEFT JOIN batch_disposals disposals
      ON disposals.id = moved.reference_id AND moved.reference_type = 'batch_disposal'
    LEFT JOIN users ON users.id = ifnull(adjustments.decided_by, disposals.decided_by)
    ORDER BY moved.transacted_at DESC, moved.position DESC`;
}
