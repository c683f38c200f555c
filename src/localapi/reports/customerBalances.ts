import type { AppDbTx } from '@/devicedb/AppDb';
import { readRow } from '@/localapi/core/readRow';
import { agingSql, type ArAging } from '@/localapi/customers/aging';
import { CONTACT_SQL } from '@/localapi/customers/contactSql';
import { OPEN_SQL } from '@/localapi/customers/orderAccount';
import type { Centavos } from '@/rules/money';

/** What customers owe in all. A credit of one customer doesn't pay for another. */
export async function arSummary(db: AppDbTx): Promise<{ totalOutstanding: Centavos; customersWithBalance: number }> {
  return readRow(
    db,
    `SELECT total(current_balance) AS totalOutstanding, count(*) AS customersWithBalance
    FROM customers WHERE current_balance > 0`,
  );
}

/**
 * For FROM: the chosen customers, with what they owe at ?1. A part of it that the account cannot age is in no bucket.
 * `chosen` is SQL that filters, sorts or limits them.
 */
export function owingCustomersSql(chosen = ''): string {
  const entries = 'customer_ar_ledger WHERE is_void = 0 AND customer_id IN (SELECT id FROM chosen)';
  return `(
    WITH chosen AS MATERIALIZED (SELECT * FROM customers WHERE current_balance > 0 ${chosen})
    SELECT id AS customer_id, customer_no, name, ${CONTACT_SQL} AS phone, current_balance AS balance,
      ifnull(current, 0) AS current, ifnull(d1_30, 0) AS d1_30, ifnull(d31_60, 0) AS d31_60,
      ifnull(d61_90, 0) AS d61_90, ifnull(over_90, 0) AS over_90, ifnull(total, 0) AS total
    FROM chosen AS customers LEFT JOIN ${agingSql('?1', entries)} ON customer_id = customers.id
  )`;
}

interface OwingCustomer {
  customerId: string;
  name: string;
  balance: Centavos;
  aging: ArAging;
  overdueOrders: number;
}

/** The customers who owe something, who owes most first, with what they owe in all and what of it is late. */
export async function receivablesReport(
  db: AppDbTx,
  asOf = new Date().toISOString(),
): Promise<{ total: Centavos; overdueTotal: Centavos; customers: OwingCustomer[] }> {
  const rows = await db.all<Omit<OwingCustomer, 'aging'> & ArAging>(
    `SELECT owing.customer_id AS customerId, name, balance, ifnull(late.count, 0) AS overdueOrders,
      current, d1_30, d31_60, d61_90, over_90, total
    FROM ${owingCustomersSql()} owing
    LEFT JOIN (
      SELECT customer_id, count(*) AS count FROM orders
      WHERE ${OPEN_SQL} AND ifnull(due_date, order_date) < ?1 GROUP BY customer_id
    ) late ON late.customer_id = owing.customer_id
    ORDER BY balance DESC, name, owing.customer_id`,
    [asOf],
  );
  const customers = rows.map(({ customerId, name, balance, overdueOrders, ...aging }) => ({
    customerId,
    name,
    balance,
    aging,
    overdueOrders,
  }));
  return {
    total: customers.reduce((sum, { balance }) => sum + balance, 0),
    overdueTotal: customers.reduce((sum, { aging }) => sum + aging.total - aging.current, 0),
    customers,
  };
}
