import type { AppDb } from '@/devicedb/AppDb';
import { requirePermission } from '@/localapi/core/guards';
import { bool } from '@/localapi/core/params';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { getSessionUser } from '@/localapi/people/users';
import { getShift } from '@/localapi/register/shifts';
import { PERMISSIONS } from '@/rules/permissions';
import { num, record, rows, text } from '@/rules/wire';

import { answerAsDevice, recordFromDevice } from './answerAsDevice';

export async function makePriceLists(db: AppDb): Promise<void> {
  await db.exec('CREATE TABLE server_price_lists (id TEXT PRIMARY KEY)');
}

/**
 * An offline sale is accepted at the prices of the list that its register had, and belongs to the shift in which it was
 * made, whoever sends it.
 */
export function registerOfflineSales(router: Router, device: Router): void {
  router.get('/pos/price-snapshot', (context) => currentList(device, context));
  router.post('/pos/transactions', async (context) => {
    const { body, db } = context;
    if (!bool(body.offline)) return answerAsDevice(device, context);
    const sender = requirePermission(context, PERMISSIONS.posSell);
    const shift = await getShift(db, text(body.session_id));
    const cashier = (await getSessionUser(db, shift?.user_id ?? '')) ?? sender;
    if (!(await isKnownList(context))) return answerAsDevice(device, { ...context, user: cashier });
    const permissions = [...cashier.permissions, PERMISSIONS.posPriceOverride];
    // Goods that are given away have no price of their own.
    const items = rows<{ unit_price: number }>(body.items).map((item) =>
      Object.assign(item, { price_override: num(item.unit_price) > 0 }),
    );
    return answerAsDevice(device, { ...context, user: { ...cashier, permissions } }, { body: { ...body, items } });
  });
}

async function currentList(device: Router, context: RouteContext): Promise<unknown> {
  const reply = await recordFromDevice(device, { ...context, method: 'get' }, { path: '/pos/price-snapshot' });
  await context.db.run('INSERT OR IGNORE INTO server_price_lists (id) VALUES (?)', [
    text(record<{ id: string }>(reply.data).id),
  ]);
  return reply;
}

/**
 * A list that this server has handed out. The customer has paid and left, so what the register charged from it stands.
 */
async function isKnownList({ db, body }: RouteContext): Promise<boolean> {
  const id = text(body.price_snapshot_id);
  return (await db.all('SELECT id FROM server_price_lists WHERE id = ?', [id])).length > 0;
}
