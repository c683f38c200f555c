import type { AppDbTx } from '@/devicedb/AppDb';
import { todayKey } from '@/localapi/stock/lots';
import { shortStockSql, type LowStockParams } from '@/localapi/stock/lowStock';

import { expiryLotsSql, type ExpiryLot } from './stockFigures';

interface ShortProduct {
  product_name: string;
  qty_on_hand: number;
  outCount: number;
  lowCount: number;
}

/** How many products are out of stock or low, and the five most urgent ones. */
export async function shortProducts(db: AppDbTx, params: LowStockParams) {
  const rows = await db.all<ShortProduct>(
    `SELECT name AS product_name, qty_on_hand, count(*) FILTER (WHERE qty_on_hand <= 0) OVER () AS outCount,
      count(*) FILTER (WHERE qty_on_hand > 0) OVER () AS lowCount
    FROM ${shortStockSql('?1', '?2')}
    -- Out of stock first, then by the days that the stock still lasts.
    ORDER BY qty_on_hand > 0, qty_on_hand / units NULLS LAST, name COLLATE NOCASE
    LIMIT 5`,
    params,
  );
  const { outCount = 0, lowCount = 0 } = rows[0] ?? {};
  const shown = rows.map(({ product_name, qty_on_hand }) => ({ product_name, qty_on_hand: Math.max(qty_on_hand, 0) }));
  return { outCount, lowCount, out: shown.slice(0, outCount), low: shown.slice(outCount) };
}

/** Lots with stock that have expired or will within these days: their number, and the first ten. */
export async function expiringLots(db: AppDbTx, now: Date, withinDays: number) {
  const counts = `, count(*) FILTER (WHERE days < 0) OVER () AS expiredCount,
    count(*) FILTER (WHERE days >= 0) OVER () AS soonCount`;
  const rows = await db.all<ExpiryLot & { expiredCount: number; soonCount: number }>(
    `${expiryLotsSql(counts)} LIMIT 10`,
    [todayKey(now), withinDays],
  );
  const { expiredCount = 0, soonCount = 0 } = rows[0] ?? {};
  const shown = rows.map((lot) => ({
    product_name: lot.productName,
    variant_name: null,
    warehouse_name: 'Main',
    lot_number: lot.lotNo,
    expiry_date: lot.expiryDate,
    days_until_expiry: lot.daysLeft,
    remaining_quantity: lot.qtyRemaining,
  }));
  return { expiredCount, soonCount, lots: shown };
}
