import { fortnights } from '@/localapi/core/fortnights';
import { requirePermission } from '@/localapi/core/guards';
import { listSql, readList, type LongList } from '@/localapi/core/longList';
import { firstParam, likePattern, metaPage, pageParams, str } from '@/localapi/core/params';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { sinceFirstSql, untilLastSql } from '@/localapi/stock/soldLines';
import { type Centavos, pesos } from '@/rules/money';
import type { DiscountReportSummary, DiscountUsageRow } from '@/rules/records/ReportRecords';

import { dayRange } from './dayRange';
import { customerFoundSql } from './foundCustomers';

interface UseRow extends Omit<DiscountUsageRow, 'transacted_at' | 'discount_amount' | 'branch_name'> {
  /** Null beyond the last page, which only has the totals by type. */
  at: string | null;
  amount: Centavos;
  /** The totals of each type: a JSON list of `TypeTotal`, the same on every row. */
  types: string;
}

type TypeTotal = [id: string | null, name: string, uses: number, amount: number];

const DISCOUNTED_ORDER_LINES: LongList = {
  table: 'order_items',
  columns: { document_id: 'order_id', line: 'rowid', product_name: 'product_name', discount_amount: 'discount_amount' },
  where: 'discount_amount > 0',
};

export function registerDiscountReport(router: Router): void {
  router.get('/reports/discounts', listDiscounts);
}

/** All uses of discounts, newest first, with the totals of each type over all pages. */
async function listDiscounts(context: RouteContext) {
  requirePermission(context, 'reports.read');
  const { db, query } = context;
  const { page, perPage } = pageParams(query, 15);
  const type = str(firstParam(query.discount_type_id));
  const search = str(firstParam(query.search));
  const pattern = search && likePattern(search);
  const sql = pageOfUsesSql(firstParam(query.source), search !== null);
  const orderLines = await readList(db, DISCOUNTED_ORDER_LINES);
  const uses: DiscountUsageRow[] = [];
  const totals = new Map<string | null, TypeTotal>();
  let skipped = (page - 1) * perPage;
  for (const { from, to } of [...fortnights(dayRange(query))].reverse()) {
    const rows = await db.all<UseRow>(sql, [from, to, type, pattern, perPage - uses.length, skipped, orderLines]);
    for (const use of rows) if (use.at !== null) uses.push(usageRow(use, use.at));
    const types: TypeTotal[] = JSON.parse(rows[0]?.types ?? '[]');
    for (const [id, name, count, amount] of types) {
      const [, , countBefore, amountBefore] = totals.get(id) ?? [id, name, 0, 0];
      totals.set(id, [id, name, countBefore + count, amountBefore + amount]);
      skipped = Math.max(0, skipped - count);
    }
  }
  const summary = summaryOf([...totals.values()]);
  return { ...metaPage(uses, summary.uses, page, perPage), summary };
}

/** As many uses as ?5, after ?6 others, and the totals of each type. The other values are those of `discountUsesSql`. */
function pageOfUsesSql(source: string | undefined, isSearch: boolean): string {
  return `WITH ${discountUsesSql(source, isSearch)},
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
    ORDER BY at DESC, reference_no DESC, line`;
}

function usageRow(use: UseRow, at: string): DiscountUsageRow {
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

function summaryOf(types: TypeTotal[]): DiscountReportSummary {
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
 * For WITH: `all_uses` from ?1 up to ?2, of the documents that match the search ?4, with the discounted lines ?7 of all
 * orders. A line's share of its document's discount is listed once, with the document. What a line has beyond that is
 * listed in one row for all lines with the same discount. The discounted lines are read first, and only once: there are
 * few, and each lookup of a document's lines costs a page.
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
        AND ${untilLastSql('pos_transaction_items', soldThen)}
      UNION ALL
      SELECT document_id, line, product_name, NULL, NULL, discount_amount
      FROM ${listSql(DISCOUNTED_ORDER_LINES, '?7')} WHERE ${ofOrders}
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
