// Only dashboardData.ts uses this. The dashboard has its stock from stockAlerts.ts, reports from stockFigures.ts.
import type { AppDbTx } from '@/devicedb/AppDb';
import { runsLowSql, soldUnitsSql, STOCKED_PRODUCTS_SQL } from '@/localapi/stock/lowStock';
import { daysLater, fullDaysSince } from '@/rules/businessTime';
import { type Centavos, roundCentavos } from '@/rules/money';

/** A product that needs somebody's eye. Values are in centavos, quantities in base units. */
export interface Attention {
  productId: string;
  name: string;
  state: 'out' | 'low' | 'dead';
  qty: number;
  /** Of low stock: what the register sold in a week, and for how many days the rest lasts if it sells on. */
  units7d?: number;
  daysOfCover?: number;
  /** Of dead stock: without the days it never sold. */
  valueAtCost?: Centavos;
  daysSinceLastSale?: number;
}

interface StockedProduct {
  productId: string;
  name: string;
  qty: number;
  avgCost: Centavos;
  units: number;
  isLow: number | null;
  isDead: number;
  lastSaleAt: string | null;
}

/** What the stock is worth, and what of it is out, runs low, lies idle or sells best. */
export async function inventoryBlock(db: AppDbTx, now: Date, lowStockDays: number) {
  const products = await db.all<StockedProduct>(
    `SELECT *, iif(isDead, (
      SELECT max(transacted_at) FROM inventory_transactions WHERE product_id = productId AND type = 'sale'
    ), NULL) AS lastSaleAt
    FROM (
      SELECT p.id AS productId, p.name, ifnull(i.qty_on_hand, 0) AS qty, ifnull(i.avg_cost, 0) AS avgCost,
        ifnull(units, 0) AS units, ${runsLowSql('?2')} AS isLow,
        ifnull(i.qty_on_hand, 0) > 0 AND p.created_at < ?3 AND p.id NOT IN (
          SELECT product_id FROM inventory_transactions WHERE type = 'sale' AND transacted_at >= ?3
        ) AS isDead
      FROM ${STOCKED_PRODUCTS_SQL} p
      LEFT JOIN inventory i ON i.product_id = p.id
      LEFT JOIN ${soldUnitsSql('?1')} week ON week.product_id = p.id
      ORDER BY p.name COLLATE NOCASE, p.id
    )`,
    [daysLater(now, -7), lowStockDays, daysLater(now, -30)],
  );
  const out = products.filter(({ qty }) => qty <= 0);
  const low = products.filter(({ isLow }) => isLow).map(lowEntry);
  const dead = products.filter(({ isDead }) => isDead);
  const attention: Attention[] = [
    ...out.map(({ productId, name, qty }) => ({ productId, name, state: 'out' as const, qty })),
    ...low.sort((a, b) => (a.daysOfCover ?? Infinity) - (b.daysOfCover ?? Infinity)),
    ...dead.map((product) => deadEntry(product, now)),
  ];
  const sold = products.filter(({ units }) => units > 0).sort((a, b) => b.units - a.units);
  return {
    stockValue: valueOf(products),
    outOfStockCount: out.length,
    lowStockCount: low.length,
    deadStock: { count: dead.length, valueAtCost: valueOf(dead) },
    attention: attention.slice(0, 5),
    fastMovers: sold.slice(0, 3).map(({ productId, name, units }) => ({ productId, name, units })),
  };
}

function lowEntry({ productId, name, qty, units }: StockedProduct): Attention {
  const cover = units > 0 && { daysOfCover: Math.floor((7 * qty) / units) };
  return { productId, name, state: 'low', qty, units7d: units, ...cover };
}

function deadEntry(product: StockedProduct, now: Date): Attention {
  const { productId, name, qty, lastSaleAt } = product;
  const idle = lastSaleAt !== null && { daysSinceLastSale: fullDaysSince(lastSaleAt, now) };
  return { productId, name, state: 'dead', qty, valueAtCost: valueOf([product]), ...idle };
}

/** At cost. Stock below zero takes its cost off. */
function valueOf(products: readonly StockedProduct[]): number {
  return products.reduce((sum, { qty, avgCost }) => sum + roundCentavos(qty * avgCost), 0);
}
