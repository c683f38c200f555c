import type { AppDbTx } from '@/devicedb/AppDb';
import { unreserved } from '@/localapi/stock/availability';
import { readProductStock, todayKey } from '@/localapi/stock/lots';
import { InsufficientStockError, QTY_TOLERANCE } from '@/localapi/stock/movements';

interface Goods {
  productId: string;
  productName: string;
  baseQty: number;
}

/**
 * Refuses a document's first line that asks for more than the lines before it leave. It belongs before the first
 * write: other requests read what is not yet final.
 */
export async function assertInStock(
  tx: AppDbTx,
  lines: readonly Goods[],
  { at, reservations }: { at: string; reservations: ReadonlyMap<string, number> },
): Promise<void> {
  const ids = new Set(lines.map(({ productId }) => productId));
  const stocks = await Promise.all(Array.from(ids, (id) => readProductStock(tx, id)));
  const left = new Map(
    stocks.map((stock) => {
      const free = unreserved(stock, reservations.get(stock.productId) ?? 0, todayKey(at));
      return [stock.productId, Math.min(free, stock.onHand)];
    }),
  );
  for (const { productId, productName, baseQty } of lines) {
    const available = left.get(productId) ?? 0;
    if (baseQty > available + QTY_TOLERANCE) {
      throw new InsufficientStockError(productId, productName, Math.max(0, available), baseQty);
    }
    left.set(productId, available - baseQty);
  }
}
