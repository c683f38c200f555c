// Only dashboardData.ts and tests use this. Reports add up in salesTotals.ts, and the dashboard in revenueSeries.ts.
import type { AppDbTx } from '@/devicedb/AppDb';
import { countRows } from '@/localapi/core/readPage';
import { readRow } from '@/localapi/core/readRow';
import { bizSqlOffset } from '@/rules/businessTime';
import type { Centavos } from '@/rules/money';

import { openWindow, type ReportWindow } from './dayRange';
import { deriveSaleMethodSql, type SaleMethod } from './saleList';

const IN_WINDOW = 'transacted_at >= ?1 AND transacted_at < ?2';
const SOLD = `pos_transactions sales WHERE status = 'completed' AND ${IN_WINDOW}`;

/** What the register sold, whether it was paid at once or charged to an account. */
export interface SalesSummary {
  transactionCount: number;
  netSales: Centavos;
  /** Before the discounts on whole sales. */
  grossSales: Centavos;
  discountTotal: Centavos;
  vatableSales: Centavos;
  vatAmount: Centavos;
  vatExemptSales: Centavos;
  zeroRatedSales: Centavos;
  cashCollected: Centavos;
  chargedToAccount: Centavos;
  /** What came back in the same time, of orders too. */
  returnsTotal: Centavos;
}

export async function salesSummary(db: AppDbTx, { from, to }: ReportWindow = openWindow()): Promise<SalesSummary> {
  return readRow(
    db,
    `SELECT *, netSales + discountTotal AS grossSales FROM (
      SELECT count(*) AS transactionCount, total(total_amount) AS netSales, total(discount_amount) AS discountTotal,
        total(vatable_sales) AS vatableSales, total(tax_amount) AS vatAmount,
        total(vat_exempt_sales) AS vatExemptSales, total(zero_rated_sales) AS zeroRatedSales,
        total(cash_tendered - change_given) AS cashCollected, total(amount_charged_to_account) AS chargedToAccount
      FROM ${SOLD}
    ), (
      SELECT total(amount) AS returnsTotal FROM (
        SELECT refund_amount AS amount FROM pos_returns WHERE created_at >= ?1 AND created_at < ?2
        UNION ALL
        SELECT amount FROM order_returns WHERE status = 'completed' AND created_at >= ?1 AND created_at < ?2
      )
    )`,
    [from, to],
  );
}

/** What the goods of the register's sales had cost. Goods that came back are not taken off. */
export async function cogsSummary(db: AppDbTx, { from, to }: ReportWindow = openWindow()): Promise<{ cogs: Centavos }> {
  return readRow(
    db,
    `SELECT round(total(unit_cost * -qty)) AS cogs
    FROM (SELECT sales.id FROM ${SOLD}) sold CROSS JOIN inventory_transactions
      ON reference_type = 'pos_transaction' AND reference_id = sold.id
    WHERE type = 'sale'`,
    [from, to],
  );
}

interface Totals {
  total: Centavos;
  count: number;
}

/** Largest first. */
export async function salesTotalsByMethod(
  db: AppDbTx,
  { from, to }: ReportWindow = openWindow(),
): Promise<(Totals & { method: SaleMethod })[]> {
  return db.all(totalsSql(deriveSaleMethodSql('sales'), 'method'), [from, to]);
}

/** The best business days first. */
export async function salesTotalsByDay(
  db: AppDbTx,
  { from, to }: ReportWindow = openWindow(),
): Promise<(Totals & { day: string })[]> {
  return db.all(totalsSql(`date(transacted_at, ${bizSqlOffset()})`, 'day'), [from, to]);
}

function totalsSql(group: string, name: string): string {
  return `SELECT ${group} AS ${name}, sum(total_amount) AS total, count(*) AS count FROM ${SOLD}
    GROUP BY ${name} ORDER BY total DESC, ${name}`;
}

export async function voidedCountForRange(db: AppDbTx, { from, to }: ReportWindow = openWindow()): Promise<number> {
  return countRows(db, `pos_transactions WHERE status = 'voided' AND ${IN_WINDOW}`, [from, to]);
}
