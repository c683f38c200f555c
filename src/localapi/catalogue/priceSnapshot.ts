import type { AppDbTx } from '@/devicedb/AppDb';
import { inTransaction } from '@/devicedb/inTransaction';
import { getKv, setKv } from '@/devicedb/kv';
import { requirePermission } from '@/localapi/core/guards';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { parseJsonObject } from '@/rules/jsonObject';
import { newId } from '@/rules/newId';

interface PriceSnapshot {
  id: string;
  /** Goes up by one each time a request finds the price list changed. */
  version: number;
  created_at: string;
}

const KEY = 'price_snapshot';

export function registerPriceSnapshot(router: Router): void {
  router.get('/pos/price-snapshot', readPriceSnapshot);
}

/** Identifies the current price list, so that the register can say which list its prices came from. */
async function readPriceSnapshot(context: RouteContext) {
  requirePermission(context, 'pos.transactions.create');
  return { data: await inTransaction(context.db, currentSnapshotTx) };
}

async function currentSnapshotTx(tx: AppDbTx): Promise<PriceSnapshot> {
  const hash = fingerprint(await priceListText(tx));
  const stored = readStored(await getKv(tx, KEY));
  if (stored?.hash === hash) return stored.snapshot;
  const snapshot = { id: newId(), version: (stored?.snapshot.version ?? 0) + 1, created_at: new Date().toISOString() };
  await setKv(tx, KEY, JSON.stringify({ hash, ...snapshot }));
  return snapshot;
}

/** All prices that a sale could use: the selling prices of active products, then the stored level prices. */
async function priceListText(tx: AppDbTx): Promise<string> {
  const [list] = await tx.all<{ text: string }>(`
    SELECT
      ifnull((
        SELECT group_concat(id || ':' || selling_price, '|')
        FROM (SELECT id, selling_price FROM products WHERE is_active = 1 AND deleted_at IS NULL ORDER BY id)
      ), '') || '#' || ifnull((
        SELECT group_concat(product_id || ':' || price_level_id || ':' || price, '|')
        FROM (SELECT product_id, price_level_id, price FROM product_prices ORDER BY product_id, price_level_id)
      ), '') AS text`);
  return list?.text ?? '';
}

/** 32-bit FNV-1a over the text's UTF-16 code units. */
function fingerprint(text: string): string {
  let hash = 2_166_136_261;
  for (let index = 0; index < text.length; index += 1) hash = Math.imul(hash ^ text.charCodeAt(index), 16_777_619);
  return (hash >>> 0).toString(16);
}

function readStored(json: string | null): { hash: string; snapshot: PriceSnapshot } | null {
  const { hash, id, version, created_at } = parseJsonObject(json) ?? {};
  if (typeof hash !== 'string' || typeof id !== 'string' || typeof created_at !== 'string') return null;
  return typeof version === 'number' ? { hash, snapshot: { id, version, created_at } } : null;
}
