import type { AppDbTx } from '@/devicedb/AppDb';
import { givenFilters } from '@/localapi/core/givenFilters';
import { likePattern, trimmed } from '@/localapi/core/params';
import { withFlags } from '@/localapi/core/withFlags';
import type { Centavos } from '@/rules/money';

import type { ReportWindow } from './dayRange';

export type SaleMethod = 'utang' | 'ewallet' | 'card' | 'cash';

/** A sale of the register. */
export interface SaleListRow {
  id: string;
  transactionNo: string;
  customerId: string | null;
  customerName: string | null;
  transactedAt: string;
  subtotal: Centavos;
  discountAmount: Centavos;
  /** The code or the name of the discount on the whole sale. */
  discountLabel: string | null;
  taxAmount: Centavos;
  vatableSales: Centavos;
  vatExemptSales: Centavos;
  zeroRatedSales: Centavos;
  totalAmount: Centavos;
  amountChargedToAccount: Centavos;
  cashTendered: Centavos;
  changeGiven: Centavos;
  status: 'completed' | 'voided';
  method: SaleMethod;
  /** The names of what was sold. */
  itemSummary: string;
  /** All quantities together. */
  itemCount: number;
  lineCount: number;
}

export interface SaleDetail {
  header: SaleListRow;
  items: {
    id: string;
    productName: string;
    unit: string | null;
    taxClass: string;
    quantity: number;
    unitPrice: Centavos;
    discountAmount: Centavos;
    discountLabel: string | null;
    /** The discount took the VAT out of the price. */
    vatStripped: boolean;
    lineTotal: Centavos;
  }[];
  payments: { method: string; amount: Centavos; referenceNo: string | null }[];
}

interface SaleChoice extends Partial<ReportWindow> {
  /** Of the page alone, which may so come back shorter. */
  method?: SaleMethod;
  voidedOnly?: boolean;
  includeVoided?: boolean;
  /** In the sale's number, its customer's name or the names of what was sold. */
  query?: string;
  sort?: keyof typeof ORDERS;
  limit?: number;
  offset?: number;
}

const NEWEST = 'transacted_at DESC, position DESC';
const BIGGEST = 'total_amount DESC, transacted_at DESC';

/** By which sales come on a page, and by which they stand there. */
const ORDERS = {
  newest: { page: NEWEST, shown: NEWEST },
  biggest: { page: BIGGEST, shown: BIGGEST },
  method: { page: NEWEST, shown: 'method, total_amount DESC' },
};

/** How a sale was paid: on account as soon as a part of it is, else as its largest tender. */
export function deriveSaleMethodSql(sale: string): string {
  return `CASE WHEN ${sale}.amount_charged_to_account > 0 THEN 'utang' ELSE ifnull((
    SELECT iif(method IN ('ewallet', 'card'), method, 'cash') FROM pos_payments
    WHERE transaction_id = ${sale}.id AND method <> 'account' ORDER BY amount DESC LIMIT 1
  ), 'cash') END`;
}

export async function listSales(db: AppDbTx, choice: SaleChoice = {}): Promise<SaleListRow[]> {
  const { method, from, to, sort = 'newest', limit = 500, offset = 0 } = choice;
  const unlessVoided = choice.includeVoided ? null : 'completed';
  const search = trimmed(choice.query);
  const { where, params } = givenFilters([
    // First, so that ?1 is its value.
    [
      `(transaction_no LIKE ?1 ESCAPE '!'
        OR customer_id IN (SELECT id FROM customers WHERE name LIKE ?1 ESCAPE '!')
        OR id IN (SELECT transaction_id FROM pos_transaction_items WHERE product_name LIKE ?1 ESCAPE '!'))`,
      search && likePattern(search),
    ],
    ['status = ?', choice.voidedOnly ? 'voided' : unlessVoided],
    ['transacted_at >= ?', from],
    ['transacted_at < ?', to],
  ]);
  const page = await db.all<SaleListRow>(salesSql(where, ORDERS[sort]), [...params, limit, offset]);
  return method ? page.filter((sale) => sale.status === 'completed' && sale.method === method) : page;
}

export async function getSale(db: AppDbTx, id: string): Promise<SaleDetail | null> {
  const [[header], items, payments] = await Promise.all([
    db.all<SaleListRow>(salesSql('id = ?', ORDERS.newest), [id, 1, 0]),
    db.all<SaleDetail['items'][0]>(
      `SELECT lines.id, product_name AS productName, unit, tax_class AS taxClass, quantity, unit_price AS unitPrice,
        discount_amount AS discountAmount, ifnull(code, name) AS discountLabel, vat_stripped AS vatStripped,
        line_total AS lineTotal
      FROM pos_transaction_items lines LEFT JOIN discount_types ON discount_types.id = discount_type_id
      WHERE transaction_id = ? ORDER BY lines.rowid`,
      [id],
    ),
    db.all<SaleDetail['payments'][0]>(
      'SELECT method, amount, reference_no AS referenceNo FROM pos_payments WHERE transaction_id = ? ORDER BY rowid',
      [id],
    ),
  ]);
  return header ? { header, items: withFlags(items, 'vatStripped'), payments } : null;
}

/** The one that came to most. */
export async function biggestSale(db: AppDbTx, window?: ReportWindow) {
  const [sale] = await listSales(db, { ...window, sort: 'biggest', limit: 1 });
  if (!sale) return null;
  const { itemSummary, transactedAt, totalAmount } = sale;
  return { firstItem: itemSummary.split(', ')[0] ?? '', transactedAt, totalAmount };
}

/** Only the sales of the page meet the other tables. */
function salesSql(where: string, { page, shown }: (typeof ORDERS)[keyof typeof ORDERS]): string {
  return `SELECT sales.id, transaction_no AS transactionNo, customer_id AS customerId, customers.name AS customerName,
      transacted_at AS transactedAt, subtotal, discount_amount AS discountAmount,
      ifnull(code, discount_types.name) AS discountLabel, tax_amount AS taxAmount, vatable_sales AS vatableSales,
      vat_exempt_sales AS vatExemptSales, zero_rated_sales AS zeroRatedSales, total_amount AS totalAmount,
      amount_charged_to_account AS amountChargedToAccount, cash_tendered AS cashTendered, change_given AS changeGiven,
      iif(status = 'voided', status, 'completed') AS status, ${deriveSaleMethodSql('sales')} AS method,
      (SELECT ifnull(group_concat(product_name, ', ' ORDER BY rowid), '') FROM pos_transaction_items
        WHERE transaction_id = sales.id) AS itemSummary,
      (SELECT total(quantity) FROM pos_transaction_items WHERE transaction_id = sales.id) AS itemCount,
      (SELECT count(*) FROM pos_transaction_items WHERE transaction_id = sales.id) AS lineCount
    FROM (
      SELECT rowid AS position, * FROM pos_transactions WHERE ${where} ORDER BY ${page} LIMIT ? OFFSET ?
    ) AS sales
    LEFT JOIN discount_types ON discount_types.id = discount_type_id
    LEFT JOIN customers ON customers.id = customer_id
    ORDER BY ${shown}`;
}
