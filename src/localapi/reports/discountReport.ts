import { requirePermission } from '@/localapi/core/guards';
import { firstParam, likePattern, metaPage, pageParams, str } from '@/localapi/core/params';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { sinceFirstSql } from '@/localapi/stock/soldLines';
import { pesos } from '@/rules/money';
import type { DiscountReportSummary, DiscountUsageRow } from '@/rules/records/ReportRecords';

import { dayRange } from './dayRange';
import { customerFoundSql } from './foundCustomers';

interface UseRow extends Omit<DiscountUsageRow, 'transacted_at' | 'discount_amount' | 'branch_name'> {
  /** Null beyond the last page, which only has the totals by type. */
  at: string | null;
  /** In centavos. */
  amount: number;
  /** The totals of each type: a JSON list, the same on every row. */
  types: string;
}

export function registerDiscountReport(router: Router): void {
  router.get('/reports/discounts', listDiscounts);
}

/** All uses of discounts, newest first, with the totals of each type over all pages. */
async function listDiscounts(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const { page, perPage } = pageParams(query, 15);
  const { from, to } = dayRange(query);
  const type = str(firstParam(query.discount_type_id));
  const search = str(firstParam(query.search));
  const rows = await db.all<UseRow>(
    `WITH ${discountUsesSql(firstParam(query.source), search !== null)},
    uses AS MATERIALIZED (
      SELECT * FROM all_uses WHERE ?3 IS NULL OR ifnull(discount_type_id, 'manual') = ?3
    )
    SELECT types, at, reference_no, source, level, ifnull(customers.name, customer_name) AS customer_name, item_name,
      discount_type_id, ifnull(discount_types.name, 'Manual') AS discount_type_name, id_number, amount
    FROM (
      SELECT json_group_array(json_array(discount_type_id, ifnull(name, 'Manual'), uses, amount)) AS types
      FROM (SELECT discount_type_id, count(*) AS uses, sum(amount) AS amount FROM uses GROUP BY discount_type_id)
      LEFT JOIN discount_types ON discount_types.id = discount_type_id
    )
    LEFT JOIN (SELECT * FROM uses ORDER BY at DESC, reference_no DESC, line LIMIT ?5 OFFSET ?6)
    LEFT JOIN customers ON customers.id = customer_id
    LEFT JOIN discount_types ON discount_types.id = discount_type_id
    ORDER BY at DESC, reference_no DESC, line`,
    [from, to, type, search && likePattern(search), perPage, (page - 1) * perPage],
  );
  const summary = readSummary(rows[0]?.types);
  const uses = rows.flatMap((use) => (use.at === null ? [] : [useRecord(use, use.at)]));
  return { ...metaPage(uses, summary.uses, page, perPage), summary };
}

function useRecord(use: UseRow, at: string): DiscountUsageRow {
  return {
    transacted_at: at,
    reference_no: use.reference_no,
    source: use.source,
    level: use.level,
    customer_name: use.customer_name,
    item_name: use.item_name,
    discount_type_id: use.discount_type_id,
    discount_type_name: use.discount_type_name,
    id_number: use.id_number,
    discount_amount: pesos(use.amount),
    branch_name: null,
  };
}

function readSummary(json = '[]'): DiscountReportSummary {
  const types: [id: string | null, name: string, uses: number, amount: number][] = JSON.parse(json);
  types.sort((a, b) => b[3] - a[3]);
  return {
    total_discount: pesos(types.reduce((sum, [, , , amount]) => sum + amount, 0)),
    uses: types.reduce((sum, [, , uses]) => sum + uses, 0),
    by_type: types.map(([id, name, uses, amount]) => ({
      discount_type_id: id,
      name,
      uses,
      amount: pesos(amount),
    })),
  };
}

/**
 * For WITH: `all_uses` from ?1 up to ?2, of the documents that match the search ?4. A line's share of its document's
 * discount is listed once, with the document. What a line has beyond that is listed in one row for all lines with the
 * same discount. The discounted lines are read first, and only once: there are few, and each lookup of a document's
 * lines costs a page.
 */
function discountUsesSql(source: string | undefined, isSearch: boolean): string {
  const ofSales = source === undefined || source === 'pos' ? 'TRUE' : 'FALSE';
  const ofOrders = source === undefined || source === 'order' ? 'TRUE' : 'FALSE';
  const found = (...texts: string[]) =>
    isSearch
      ? `(${[...texts.map((text) => `${text} LIKE ?4 ESCAPE '!'`), customerFoundSql('?4')].join(' OR ')})`
      : 'TRUE';
  const soldThen = 'transacted_at >= ?1 AND transacted_at < ?2';
  const orderedThen = "status <> 'cancelled' AND order_date >= ?1 AND order_date < ?2";
  return `lines AS MATERIALIZED (
      SELECT transaction_id AS document_id, rowid AS line, product_name, discount_type_id, discount_id_number,
        discount_amount
      FROM pos_transaction_items NOT INDEXED
      WHERE ${ofSales} AND discount_amount > 0 AND ${sinceFirstSql('pos_transaction_items', soldThen)}
      UNION ALL
      SELECT order_id, rowid, product_name, NULL, NULL, discount_amount FROM order_items NOT INDEXED
      WHERE ${ofOrders} AND discount_amount > 0 AND ${sinceFirstSql('order_items', orderedThen)}
    ), documents AS MATERIALIZED (
      SELECT 'pos' AS source, id, transacted_at AS at, transaction_no AS reference_no, customer_id,
        ifnull(customer_name, 'Walk-in') AS customer_name, discount_type_id, discount_id_number, discount_amount
      FROM pos_transactions
      WHERE ${ofSales} AND status <> 'voided' AND ${soldThen}
        AND (discount_amount > 0 OR id IN (SELECT document_id FROM lines))
        AND ${found('transaction_no', "iif(customer_id IS NULL, ifnull(customer_name, 'Walk-in'), NULL)")}
      UNION ALL
      SELECT 'order', id, order_date, order_no, customer_id, 'Walk-in', discount_type_id, discount_id_number,
        discount_amount
      FROM orders
      WHERE ${ofOrders} AND ${orderedThen} AND (discount_amount > 0 OR id IN (SELECT document_id FROM lines))
        AND ${found('order_no')}
    ), all_uses AS (
      SELECT source, at, reference_no, customer_id, customer_name, 'transaction' AS level, 0 AS line, NULL AS item_name,
        discount_type_id, discount_id_number AS id_number, discount_amount AS amount
      FROM documents WHERE discount_amount > 0
      UNION ALL
      SELECT source, at, reference_no, customer_id, customer_name, 'line', min(line),
        iif(whole.discount_amount > 0, 'Line discounts', product_name),
        iif(whole.discount_amount > 0, NULL, lines.discount_type_id),
        iif(whole.discount_amount > 0, NULL, lines.discount_id_number),
        sum(lines.discount_amount) - whole.discount_amount AS beyond
      FROM lines JOIN documents whole ON whole.id = document_id
      GROUP BY document_id, iif(whole.discount_amount > 0, 0, line)
      HAVING beyond > 0
    )`;
}
