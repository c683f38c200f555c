import type { AppDbTx } from '@/devicedb/AppDb';
import { unreserved } from '@/localapi/stock/availability';
import { readStocks, todayKey } from '@/localapi/stock/lots';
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
  const stocks = await readStocks(tx, [...new Set(lines.map(({ productId }) => productId))]);
  const left = new Map<string, number>();
  for (const [id, stock] of stocks) left.set(id, unreserved(stock, reservations.get(id) ?? 0, todayKey(at)));
  for (const { productId, productName, baseQty } of lines) {
    const available = left.get(productId) ?? 0;
    if (baseQty > available + QTY_TOLERANCE) {
      throw new InsufficientStockError(productId, productName, Math.max(0, available), baseQty);
    }
    left.set(productId, available - baseQty);
  }
}
