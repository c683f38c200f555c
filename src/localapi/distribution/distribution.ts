import type { AppDbTx } from '@/devicedb/AppDb';
import { getStoreSettings } from '@/devicedb/storeSettings';
import { slicePage, type PageEnvelope } from '@/localapi/core/params';
import { lookUp, readLongPage } from '@/localapi/core/readInParts';
import type { Query } from '@/localapi/core/Router';
import { WAREHOUSE } from '@/localapi/core/wire';
import { CONTACT_SQL } from '@/localapi/customers/contactSql';
import { countSold } from '@/localapi/stock/countSold';
import type { DistributionRecord } from '@/rules/records/DistributionRecord';
import { roundQty } from '@/rules/roundQty';

import { DISTRIBUTED, findDistributed, type DistributionFilter } from './findDistributed';

type RecordRow = Omit<
  DistributionRecord,
  'variant_name' | 'product_generic_name' | 'branch_name' | 'warehouse_name' | 'is_recalled'
> & { is_recalled: number };

/** One page, newest first. */
export async function listDistribution(
  db: AppDbTx,
  query: Query,
  perPage: number,
  { from, to, ...filter }: DistributionFilter,
): Promise<PageEnvelope<DistributionRecord>> {
  if (Object.values(filter).some(Boolean)) {
    const found = slicePage(await findDistributed(db, { from, to, ...filter }), query, perPage);
    return { ...found, data: await readRecords(db, found.data) };
  }
  const period = { from, to };
  const page = await readLongPage<{ position: number }>(db, query, {
    table: 'inventory_transactions',
    period,
    where: DISTRIBUTED,
    params: [],
    total: await countSold(db, DISTRIBUTED, period),
    sql: (where) => `SELECT rowid AS position FROM inventory_transactions WHERE ${where}
      ORDER BY transacted_at DESC, rowid DESC LIMIT ? OFFSET ?`,
    perPage,
  });
  const positions = page.data.map(({ position }) => position);
  return { ...page, data: await readRecords(db, positions) };
}

/** All matching records, oldest first. */
export async function readDistribution(db: AppDbTx, filter: DistributionFilter): Promise<DistributionRecord[]> {
  return readRecords(db, (await findDistributed(db, filter)).reverse());
}

/** Sales less returns. */
export function totalQuantity(records: readonly DistributionRecord[]): number {
  return roundQty(records.reduce((sum, { quantity }) => sum + quantity, 0));
}

async function readRecords(db: AppDbTx, positions: readonly number[]): Promise<DistributionRecord[]> {
  const [rows, store] = await Promise.all([
    lookUp<RecordRow>(db, RECORDS_SQL, [], positions, 100),
    getStoreSettings(db),
  ]);
  const branchName = store?.businessName || WAREHOUSE.name;
  return rows.map((row) => distributionRecord(row, branchName));
}

/** The positions are a JSON list. */
const RECORDS_SQL = `SELECT moved.id, moved.batch_id AS product_batch_id, moved.product_id, products.name AS product_name,
      categories.name AS category_name, lots.lot_no AS lot_number, nullif(lots.expiry_date, '') AS expiry_date,
      -moved.qty AS quantity, products.base_unit AS unit,
      CASE
        WHEN moved.type = 'sale_return' THEN 'return'
        WHEN moved.reference_type IN ('order', 'order_legacy') THEN 'order'
        ELSE 'pos'
      END AS channel,
      coalesce(customers.name, sales.customer_name, 'Walk-in customer') AS recipient_name,
      customers.fda_license_no AS recipient_license_no, ${CONTACT_SQL} AS recipient_contact,
      customers.address AS recipient_address, customers.id AS customer_id,
      ifnull(sales.transaction_no, orders.order_no) AS reference_no, moved.transacted_at AS distributed_at,
      recalls.id IS NOT NULL AS is_recalled
    FROM json_each(?) CROSS JOIN inventory_transactions AS moved ON moved.rowid = value
    JOIN products ON products.id = moved.product_id
    LEFT JOIN categories ON categories.id = products.category_id
    LEFT JOIN product_batches lots ON lots.id = moved.batch_id
    LEFT JOIN distribution_recalls recalls ON recalls.batch_id = moved.batch_id
    LEFT JOIN pos_returns ON pos_returns.id = moved.reference_id
    LEFT JOIN order_returns ON order_returns.id = moved.reference_id
    LEFT JOIN pos_transactions sales ON sales.id = ifnull(pos_returns.sale_id, moved.reference_id)
    LEFT JOIN orders ON orders.id = ifnull(order_returns.order_id, moved.reference_id)
    LEFT JOIN customers ON customers.id = ifnull(sales.customer_id, orders.customer_id)
    ORDER BY json_each.key`;

function distributionRecord(row: RecordRow, branchName: string): DistributionRecord {
  return {
    ...row,
    variant_name: null,
    product_generic_name: null,
    branch_name: branchName,
    warehouse_name: WAREHOUSE.name,
    is_recalled: row.is_recalled === 1,
  };
}
