import type { AppDbTx } from '@/devicedb/AppDb';
import { lookUp, MANY, readInParts, readNewest } from '@/localapi/core/longTables';
import { likePattern, slicePage, type PageEnvelope } from '@/localapi/core/params';
import { partsOfTime, readPageOfParts, type PartOfTime } from '@/localapi/core/partsOfTime';
import { readPage } from '@/localapi/core/readPage';
import type { Query } from '@/localapi/core/Router';
import { countSold, IN_PART, LEDGER_BY_TIME, ledgerFor } from '@/localapi/stock/ledgerFor';
import type { SqlValue } from '@/platform/database/driver';

/** The filters. Null and missing ones set no limit. */
export interface DistributionFilter {
  search?: string | null;
  channel?: string | null;
  categoryId?: string | null;
  productId?: string | null;
  batchId?: string | null;
  customerId?: string | null;
  recalledOnly?: boolean;
  /** From the first timestamp up to the second, exclusive. */
  from?: string;
  to?: string;
}

/** The rowid of a movement in the ledger. */
interface Position {
  position: number;
}

/** Movements that match a filter, newest first, or if there may be many, how to find them in each part of the ledger. */
type Found = { moved: Position[] } | { parts: PartOfTime[]; from: string; params: SqlValue[] };

const DISTRIBUTED = "type IN ('sale', 'sale_return')";

const RECALLED = 'batch_id IN (SELECT batch_id FROM distribution_recalls)';

const POSITIONS = 'SELECT rowid AS position FROM inventory_transactions';

const CHANNELS = new Map([
  ['pos', "type = 'sale' AND reference_type = 'pos_transaction'"],
  ['order', "type = 'sale' AND reference_type IN ('order', 'order_legacy')"],
  ['return', "type = 'sale_return'"],
]);

/** Where sales are recorded, and how the ledger refers to them, their voids and their returns. */
const DOCUMENTS = [
  {
    table: 'orders',
    at: 'order_date',
    searched: ['order_no'],
    kinds: "'order', 'order_legacy', 'order_void'",
    returns: { table: 'order_returns', of: 'order_id', kind: 'order_return' },
  },
  {
    table: 'pos_transactions',
    at: 'transacted_at',
    searched: ['transaction_no', 'customer_name'],
    kinds: "'pos_transaction', 'pos_void'",
    returns: { table: 'pos_returns', of: 'sale_id', kind: 'pos_return' },
  },
];
type Document = (typeof DOCUMENTS)[number];

/** A cheap phone looks up this many in less than 100 milliseconds, though it has to decrypt a page or two for each. */
const MOVEMENTS_AT_ONCE = 400;
const DOCUMENTS_AT_ONCE = 100;

/** An index finds the few documents of a customer among this many. */
const DOCUMENTS_OF_ALL = 40_000;

const NEWEST_FIRST = 'ORDER BY transacted_at DESC, rowid DESC';

/** One page, newest first. */
export async function findPage(
  db: AppDbTx,
  query: Query,
  perPage: number,
  filter: DistributionFilter,
): Promise<PageEnvelope<Position>> {
  if (!Object.values(filter).some(Boolean)) {
    const total = await countSold(db, DISTRIBUTED);
    const sql = `SELECT rowid AS position FROM ${ledgerFor(total)} WHERE ${DISTRIBUTED} ${NEWEST_FIRST} LIMIT ? OFFSET ?`;
    return readPage<Position>(db, query, { total, sql, perPage });
  }
  const found = await find(db, filter);
  if ('moved' in found) return slicePage(found.moved, query, perPage);
  const sql = `SELECT rowid AS position FROM ${found.from} ${NEWEST_FIRST} LIMIT ? OFFSET ?`;
  return readPageOfParts<Position>(db, query, found.parts, { ...found, sql, perPage });
}

/** All of them, newest first. */
export async function findAll(db: AppDbTx, filter: DistributionFilter): Promise<Position[]> {
  const found = await find(db, filter);
  if ('moved' in found) return found.moved;
  const sql = `SELECT rowid AS position FROM ${found.from} ${NEWEST_FIRST}`;
  return (await Promise.all(found.parts.map((part) => db.all<Position>(sql, [...part, ...found.params])))).flat();
}

async function find(db: AppDbTx, filter: DistributionFilter): Promise<Found> {
  const { search, channel, categoryId, productId, batchId, recalledOnly, from = '', to = '9' } = filter;
  const where = [DISTRIBUTED, IN_PART];
  const params: SqlValue[] = [];
  const bind = (value: SqlValue) => `?${params.push(value) + 3}`;
  if (channel) where.push(CHANNELS.get(channel) ?? 'FALSE');
  if (categoryId) where.push(`product_id IN (SELECT id FROM products WHERE category_id = ${bind(categoryId)})`);
  if (productId) where.push(`product_id = ${bind(productId)}`);
  if (batchId) where.push(`batch_id = ${bind(batchId)}`);
  if (recalledOnly) where.push(RECALLED);

  const chosen = await findChosen(db, filter);
  const parts = chosen ? [] : await partsOfTime(db, 'inventory_transactions', 'transacted_at', from, to);
  // Of a short period, every movement can be looked at.
  const searched = search && parts.length > 1 ? await findSearched(db, likePattern(search)) : null;
  if (search && !searched) {
    const like = `LIKE ${bind(likePattern(search))} ESCAPE '!'`;
    const isDocumentFound = chosen ? documentSql(like) : documentInPartSql(like);
    where.push(`(${productSql(like)} OR ${lotSql(like)} OR ${isDocumentFound})`);
  }
  const condition = where.join(' AND ');
  const few = chosen ?? searched;
  if (!few) return { parts, from: `${LEDGER_BY_TIME} WHERE ${condition}`, params };
  const moved = await lookUp<Position & { at: string }>(
    db,
    `SELECT rowid AS position, transacted_at AS at
    FROM (SELECT value AS wanted FROM json_each(?${params.length + 4}))
    CROSS JOIN inventory_transactions ON rowid = wanted
    WHERE ${condition}`,
    [from, to, Number.MAX_SAFE_INTEGER, ...params],
    [...new Set(few.map(({ position }) => position))].sort((a, b) => a - b),
    MOVEMENTS_AT_ONCE,
  );
  return { moved: moved.sort((a, b) => (a.at === b.at ? b.position - a.position : a.at < b.at ? 1 : -1)) };
}

/** All movements of the filter's customer, lot or product, or of recalled lots. Null if it names none of these. */
async function findChosen(db: AppDbTx, filter: DistributionFilter): Promise<Position[] | null> {
  const { customerId, batchId, productId, recalledOnly } = filter;
  if (customerId) {
    const moved = DOCUMENTS.map(async (document) => {
      const sql = `SELECT id FROM ${document.table} WHERE customer_id = ? AND rowid > ? AND rowid <= ?`;
      return findMoved(db, document, await readInParts(db, document.table, sql, [customerId], DOCUMENTS_OF_ALL));
    });
    return (await Promise.all(moved)).flat();
  }
  if (batchId) return db.all(`${POSITIONS} WHERE batch_id = ?`, [batchId]);
  if (productId) return db.all(`${POSITIONS} WHERE product_id = ?`, [productId]);
  return recalledOnly ? db.all(`${POSITIONS} WHERE ${RECALLED}`) : null;
}

/** All movements that a search finds, or null if there are so many that looking at each one in the ledger is faster. */
async function findSearched(db: AppDbTx, pattern: string): Promise<Position[] | null> {
  const like = "LIKE ?1 ESCAPE '!'";
  let moved = await db.all<Position>(
    `${POSITIONS} WHERE ${productSql(like)} UNION ALL ${POSITIONS} WHERE ${lotSql(like)} LIMIT ${MANY}`,
    [pattern],
  );
  for (const document of DOCUMENTS) {
    if (moved.length >= MANY) return null;
    const { table } = document;
    const sql = `SELECT id FROM ${table} NOT INDEXED WHERE ${soldSql(document, like)} AND rowid > ?2 AND rowid <= ?3`;
    const sold = await readNewest<{ id: string }>(db, table, sql, [pattern], MANY);
    if (sold.length === MANY) return null;
    moved = moved.concat(await findMoved(db, document, sold));
  }
  return moved.length < MANY ? moved : null;
}

/** The movements of sales or of orders, including their voids and returns. */
async function findMoved(
  db: AppDbTx,
  { kinds, returns }: Document,
  sold: readonly { id: string }[],
): Promise<Position[]> {
  const ids = sold.map(({ id }) => id);
  const sql = `${POSITIONS} WHERE reference_type IN (${kinds}) AND reference_id IN (SELECT value FROM json_each(?1))
    UNION ALL ${POSITIONS} WHERE reference_type = '${returns.kind}' AND reference_id IN (
      SELECT id FROM ${returns.table} WHERE ${returns.of} IN (SELECT value FROM json_each(?1))
    )`;
  return lookUp(db, sql, [], ids, DOCUMENTS_AT_ONCE);
}

// A search covers the product, the lot, the document's number and the buyer's name.

function productSql(like: string): string {
  return `product_id IN (SELECT id FROM products WHERE name ${like})`;
}

function lotSql(like: string): string {
  return `batch_id IN (SELECT id FROM product_batches WHERE lot_no ${like})`;
}

function soldSql({ searched }: Document, like: string): string {
  const columns = searched.map((column) => `${column} ${like}`).join(' OR ');
  return `(${columns} OR customer_id IN (SELECT id FROM customers WHERE name ${like}))`;
}

/** Looks up the document of each movement. */
function documentSql(like: string): string {
  const sold = DOCUMENTS.map((document) => {
    const { table, returns } = document;
    return `EXISTS (
      SELECT 1 FROM ${table}
      WHERE id = ifnull((SELECT ${returns.of} FROM ${returns.table} WHERE id = reference_id), reference_id)
        AND ${soldSql(document, like)}
    )`;
  });
  return `(${sold.join(' OR ')})`;
}

/**
 * The same for all movements of a part. Goods usually leave at the time of their document, so the documents of that time
 * are read at once, and only others are looked up.
 */
function documentInPartSql(like: string): string {
  const ofPart = DOCUMENTS.map(({ table, at }) => `SELECT id FROM ${table} WHERE ${at} >= ?1 AND ${at} < ?2`);
  const found = DOCUMENTS.map((document, index) => `${ofPart[index]} AND ${soldSql(document, like)}`);
  return `(
    reference_id IN (${found.join(' UNION ALL ')})
    OR (reference_id NOT IN (${ofPart.join(' UNION ALL ')}) AND ${documentSql(like)})
  )`;
}
