/*
 * Gives each branch its own choice of products, prices and active flags, layered over the shared
 * products table. An owner edits the choice through the /branch/products routes, whose writes go
 * through one transaction helper that also touches every product's updated_at. Register requests
 * run the device's own handlers with a view in place of the products table, so these handlers see
 * branch prices without knowing of branches. The table and its view must exist before a request
 * comes in.
 */
import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { givenFilters } from '@/localapi/core/givenFilters';
import { requirePermission } from '@/localapi/core/guards';
import { numberFrom } from '@/localapi/core/numberFrom';
import { bool, firstParam, likePattern, trimmed } from '@/localapi/core/params';
import { countRows, readPage } from '@/localapi/core/readPage';
import { invalid, notFound } from '@/localapi/core/replies';
import type { Handler, RouteContext, Router } from '@/localapi/core/Router';
import { cents, pesos } from '@/rules/money';

import { currentBranch, requireOwner } from './branches';
import { columnsOf, withView } from './otherProducts';

/**
 * One row of the list: default_price comes from the product and selling_price from the branch,
 * where null means that the branch sets no price of its own.
 */
interface CatalogueRow {
  product_id: string;
  name: string;
  sku: string | null;
  category: string | null;
  default_price: number;
  selling_price: number | null;
  is_active: number;
  notes: string | null;
}

/** What a branch has chosen to sell, with its own prices. A branch that has chosen nothing sells everything. */
export async function makeBranchCatalogue(db: AppDb): Promise<void> {
  await db.exec(`CREATE TABLE server_branch_products (
    branch_id TEXT, product_id TEXT, selling_price INTEGER, is_active INTEGER NOT NULL DEFAULT 1, notes TEXT,
    PRIMARY KEY (branch_id, product_id)
  )`);
  // These two columns take the branch's word: a product at 1000 with a branch price of 900 reads
  // 900, and with none it reads 1000. A product the branch hasn't chosen has no branch row, so its
  // is_active becomes 0.
  const columns = await columnsOf(db, 'products', {
    selling_price: 'ifnull(branch.selling_price, products.selling_price)',
    is_active: 'products.is_active AND ifnull(branch.is_active, 0)',
  });
  // The cross join pairs each branch that has chosen something with every product, so products it
  // hasn't chosen stay in the view as inactive rather than vanish. A branch without rows in the
  // table doesn't occur here at all, which is why atBranch checks for that first.
  await db.exec(`CREATE VIEW server_sold_products AS
    SELECT ${columns},
      chosen.branch_id AS sold_at
    FROM (SELECT DISTINCT branch_id FROM server_branch_products) AS chosen
    CROSS JOIN products
    LEFT JOIN server_branch_products AS branch
      ON branch.branch_id = chosen.branch_id AND branch.product_id = products.id`);
}

/** The register's own requests are answered as on a device, but only with the products of the branch. */
export function registerBranchCatalogue(router: Router, device: Router): void {
  router.get('/branch/products', listProducts);
  router.post('/branch/products/bulk-assign', assignProducts);
  router.put('/branch/products/:id', updateProduct);
  router.delete('/branch/products/:id', removeProduct);
  for (const [method, path] of [
    ['get', '/pos/products/sync'],
    ['post', '/pos/quote'],
    ['post', '/pos/transactions'],
  ] as const) {
    // Looked up once, at registration; a route that the device doesn't have is left out.
    const answer = device.resolve(method, path)?.handler;
    if (answer) router.route(method, path, atBranch(answer));
  }
}

function atBranch(answer: Handler): Handler {
  return async (context) => {
    const { db } = context;
    const branch = await currentBranch(context);
    if ((await countRows(db, 'server_branch_products WHERE branch_id = ?', [branch])) === 0) return answer(context);
    // Only stored ids get this far.
    const view = `SELECT * FROM server_sold_products WHERE sold_at = '${branch}'`;
    return answer({ ...context, db: withView(db, 'products', view) });
  };
}

async function listProducts(context: RouteContext) {
  requirePermission(context, 'products.read');
  const { db, query } = context;
  const search = trimmed(firstParam(query.search));
  const active = firstParam(query.is_active);
  const { where, params } = givenFilters([
    ['branch_id = ?', await currentBranch(context)],
    ["concat_ws(char(10), products.name, sku, barcode) LIKE ? ESCAPE '!'", search && likePattern(search)],
    ['category_id = ?', trimmed(firstParam(query.category_id))],
    ['branch.is_active = ?', active === undefined ? null : Number(bool(active))],
  ]);
  // The count and the page share this text and its params, so the total matches what is paged.
  const from = `server_branch_products AS branch JOIN products ON products.id = product_id
    LEFT JOIN categories ON categories.id = category_id WHERE deleted_at IS NULL AND ${where}`;
  const page = await readPage<CatalogueRow>(db, query, {
    perPage: 20,
    total: await countRows(db, from, params),
    params,
    sql: `SELECT product_id, products.name, sku, categories.name AS category, products.selling_price AS default_price,
        branch.selling_price, branch.is_active, notes
      FROM ${from} ORDER BY products.name COLLATE NOCASE LIMIT ? OFFSET ?`,
  });
  return { ...page, data: page.data.map((row) => catalogueRecord(row)) };
}

function catalogueRecord(row: CatalogueRow) {
  const { product_id: id, name, sku, category, default_price: price, selling_price: ownPrice, notes } = row;
  return {
    product_id: id,
    product: { id, name, sku, category: category && { name: category }, selling_price: pesos(price) },
    selling_price: ownPrice === null ? null : pesos(ownPrice),
    effective_price: pesos(ownPrice ?? price),
    is_active: row.is_active === 1,
    notes,
  };
}

async function assignProducts(context: RouteContext) {
  const { product_ids: ids } = context.body;
  if (!Array.isArray(ids) || ids.length === 0) invalid('product_ids', 'The product ids field is required.');
  const assigned = await change(context, async (tx, branch) => {
    // Only inserted rows are returned, so a product the branch already has isn't counted and keeps
    // its price and notes. Unknown and deleted products are skipped without an error: of three ids
    // with one already chosen and one unknown, the count is 1.
    const added = await tx.all(
      `INSERT INTO server_branch_products (branch_id, product_id)
      SELECT ?, id FROM products WHERE deleted_at IS NULL AND id IN (SELECT value FROM json_each(?))
      ON CONFLICT DO NOTHING RETURNING product_id`,
      [branch, JSON.stringify(ids)],
    );
    return added.length;
  });
  return { assigned_count: assigned };
}

async function updateProduct(context: RouteContext) {
  const { selling_price: price, is_active: isActive, notes } = context.body;
  // A null price clears the branch's own, and the default applies again.
  const own = price === null ? null : cents(numberFrom(price));
  // Written as a negation so that NaN is refused along with zero and negative prices.
  if (own !== null && !(own > 0)) invalid('selling_price', 'The selling price must be above zero.');
  await change(context, async (tx, branch) => {
    const changed = await tx.all(
      `UPDATE server_branch_products SET selling_price = ?, is_active = ?, notes = ?
      WHERE branch_id = ? AND product_id = ? RETURNING product_id`,
      [own, Number(bool(isActive)), trimmed(notes), branch, context.params.id ?? ''],
    );
    if (changed.length === 0) notFound('Product');
  });
}

async function removeProduct(context: RouteContext) {
  // Removing the last chosen product leaves the branch without rows, and its registers then sell
  // everything again. A product that wasn't chosen is no error.
  await change(context, (tx, branch) =>
    tx.run('DELETE FROM server_branch_products WHERE branch_id = ? AND product_id = ?', [
      branch,
      context.params.id ?? '',
    ]),
  );
}

/** A branch's first chosen product takes all others out of sale, so its registers have to read everything again. */
async function change<T>(context: RouteContext, write: (tx: AppDbTx, branch: string) => Promise<T>): Promise<T> {
  requireOwner(context);
  const branch = await currentBranch(context);
  return inTransaction(context.db, async (tx) => {
    const result = await write(tx, branch);
    await tx.run('UPDATE products SET updated_at = ?', [new Date().toISOString()]);
    return result;
  });
}
