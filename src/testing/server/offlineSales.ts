import type { AppDb } from '@/devicedb/AppDb';
import { requirePermission } from '@/localapi/core/guards';
import { bool } from '@/localapi/core/params';
import { idFrom } from '@/localapi/core/requestId';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { getSessionUser } from '@/localapi/people/users';
import { getShift } from '@/localapi/register/shifts';
import { PERMISSIONS } from '@/rules/permissions';
import { num, record, rows, text } from '@/rules/wire';

import { answerAsDevice, recordFromDevice } from './answerAsDevice';
import { columnsOf, withView } from './otherProducts';

/** With this setting, a shop may sell more than it has. */
const OVERSELLING = `SELECT 'tenant_preferences' AS key, '{"allow_low_stock_ordering":true}' AS value
  UNION ALL SELECT key, value FROM kv WHERE key <> 'tenant_preferences'`;

/** What an offline sale may name though it was switched off or deleted since. */
const KNOWN = ['products', 'discount_types', 'payment_methods'];

export async function makeOfflineSales(db: AppDb): Promise<void> {
  await db.exec(`
    CREATE TABLE server_merged_products (id TEXT PRIMARY KEY, target_id TEXT NOT NULL);
  `);
  for (const table of KNOWN) {
    const columns = await columnsOf(db, table, {
      is_active: '1',
      // A deleted product has no stock that a sale could take from.
      is_trackable: 'products.is_trackable AND products.deleted_at IS NULL',
    });
    await db.exec(`CREATE VIEW server_known_${table} AS SELECT ${columns} FROM ${table}`);
  }
  // Every price list that was handed out, with its discounts.
  await db.exec("CREATE TABLE server_lists AS SELECT '' AS list_id, * FROM server_known_discount_types WHERE FALSE");
}

/**
 * The customer of an offline sale has paid and left. It is accepted at the prices and discounts of the list that its
 * register had, also if its products were merged, deleted or sold out since, or its payment method switched off. It
 * belongs to the shift in which it was made, whoever sends it.
 */
export function registerOfflineSales(router: Router, device: Router): void {
  router.get('/pos/price-snapshot', (context) => currentList(device, context));
  router.post('/products/merge', (context) => mergeProducts(device, context));
  router.post('/pos/transactions', async (context) => {
    const { body, db } = context;
    if (!bool(body.offline)) return answerAsDevice(device, context);
    const sender = requirePermission(context, PERMISSIONS.posSell);
    const shift = await getShift(db, text(body.session_id));
    const cashier = (await getSessionUser(db, shift?.user_id ?? '')) ?? sender;
    const list = await getList(context);
    const isKnown = list !== null;
    // The cashier may have got another role since.
    const permissions = [...cashier.permissions, PERMISSIONS.posSell];
    if (isKnown) permissions.push(PERMISSIONS.posPriceOverride);
    const targets = await mergedInto(db);
    const items = rows<{ product_id: string; unit_price: number }>(body.items).map((item) =>
      Object.assign(item, {
        product_id: targets.get(text(item.product_id)) ?? item.product_id,
        // Goods that are given away have no price of their own.
        price_override: isKnown && num(item.unit_price) > 0,
      }),
    );
    const known = KNOWN.reduce((all, table) => withView(all, table, `SELECT * FROM server_known_${table}`), db);
    const priced = isKnown
      ? withView(known, 'discount_types', `SELECT * FROM server_lists WHERE list_id = '${list}'`)
      : known;
    const sale = { ...context, db: withView(priced, 'kv', OVERSELLING), user: { ...cashier, permissions } };
    return answerAsDevice(device, sale, { body: { ...body, items } });
  });
}

/** Remembers the target, because offline sales from before the merge still name the merged products. */
async function mergeProducts(device: Router, context: RouteContext): Promise<unknown> {
  const reply = await answerAsDevice(device, context);
  const { source_ids: sources, target_id: target } = context.body;
  await context.db.run(
    `INSERT INTO server_merged_products (id, target_id)
    SELECT value, ?2 FROM json_each(?1)
    UNION SELECT id, ?2 FROM server_merged_products WHERE target_id IN (SELECT value FROM json_each(?1))
    ON CONFLICT (id) DO UPDATE SET target_id = excluded.target_id`,
    [JSON.stringify(sources), text(target)],
  );
  return reply;
}

async function mergedInto(db: AppDb): Promise<Map<string, string>> {
  const merged = await db.all<{ id: string; target_id: string }>('SELECT id, target_id FROM server_merged_products');
  return new Map(merged.map(({ id, target_id: target }) => [id, target]));
}

/** Changed discounts make another list, as changed prices do. */
async function currentList(device: Router, context: RouteContext): Promise<unknown> {
  const { db } = context;
  const reply = await recordFromDevice(device, { ...context, method: 'get' }, { path: '/pos/price-snapshot' });
  const prices = record<{ id: string }>(reply.data);
  const id = await idFrom(text(prices.id), JSON.stringify(await db.all('SELECT * FROM discount_types')));
  await db.run(
    `INSERT INTO server_lists SELECT ?1, * FROM server_known_discount_types
    WHERE ?1 NOT IN (SELECT list_id FROM server_lists)`,
    [id],
  );
  return { data: { ...prices, id } };
}

/** The list that an offline sale names, if this server has handed it out: what the register charged from it stands. */
async function getList({ db, body }: RouteContext): Promise<string | null> {
  const named = [text(body.price_snapshot_id)];
  const [list] = await db.all<{ id: string }>(
    'SELECT list_id AS id FROM server_lists WHERE list_id = ? LIMIT 1',
    named,
  );
  return list?.id ?? null;
}
