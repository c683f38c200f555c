import type { AppDbTx } from '@/devicedb/AppDb';
import { getStoreSettings } from '@/devicedb/storeSettings';
import { removesVat, type DiscountTypeRow } from '@/localapi/catalogue/discountTypes';
import { localBranch, splitName } from '@/localapi/people/localIdentity';
import { QTY_TOLERANCE } from '@/localapi/stock/movements';
import { type Centavos, pesos, roundCentavos } from '@/rules/money';
import type { PosTransaction, PosTransactionItem } from '@/rules/records/PosTransaction';
import { computeDiscount, includesVat, type SaleLine } from '@/rules/saleCalculator';

import { LOCAL_TERMINAL } from './sessionJson';
import { TENDER_NAME } from './tenderName';

/** A row of `pos_transactions` with its customer, cashier and payments. */
export interface SaleRow {
  id: string;
  transaction_no: string;
  transacted_at: string;
  subtotal: Centavos;
  discount_amount: Centavos;
  tax_amount: Centavos;
  vatable_sales: Centavos;
  vat_exempt_sales: Centavos;
  zero_rated_sales: Centavos;
  total_amount: Centavos;
  amount_charged_to_account: Centavos;
  cash_tendered: Centavos;
  change_given: Centavos;
  status: PosTransaction['status'];
  void_status: PosTransaction['void_status'];
  void_reason: string | null;
  void_requested_by: string | null;
  void_requested_at: string | null;
  void_authorized_by: string | null;
  void_authorized_at: string | null;
  voided_at: string | null;
  voided_by: string | null;
  decider_name: string | null;
  discount_approved_by: string | null;
  approver_name: string | null;
  shift_id: string | null;
  shift_no: string | null;
  discount_type_id: string | null;
  discount_name: string | null;
  discount_code: string | null;
  discount_id_number: string | null;
  customer_id: string | null;
  account_name: string | null;
  customer_no: string | null;
  customer_name: string | null;
  cashier_id: string | null;
  cashier_name: string | null;
  points_earned: number;
  line_count: number;
  sold: number;
  returned: number;
  /** A JSON list in the form of the answer. */
  payments: string;
}

type ItemRow = Omit<PosTransactionItem, 'discount_type' | 'line_discount_amount' | ItemMoney> &
  Record<ItemMoney, Centavos> & { line_discount_amount: Centavos | null } & Pick<SaleLine, 'taxClass' | 'vatRate'> &
  DiscountLabelRow &
  (Pick<DiscountTypeRow, 'type' | 'value' | 'requires_vat_exemption'> | { type: null });

type ItemMoney = 'unit_price' | 'discount_amount' | 'line_total';

type DiscountLabelRow = Pick<SaleRow, 'discount_type_id' | 'discount_name' | 'discount_code'>;

/** One sale with its lines, or null. */
export async function transactionJson(db: AppDbTx, id: string): Promise<PosTransaction | null> {
  const [rows, items] = await Promise.all([
    db.all<SaleRow>(saleRowsSql('id = ?'), [id, 1, 0]),
    db.all<ItemRow>(
      `SELECT lines.id, product_id, product_name, quantity, ifnull(sell_uom, unit) AS unit, sell_uom, pack_size,
        unit_price, discount_amount, line_discount_amount, line_total, discount_id_number,
        tax_class AS taxClass, vat_rate AS vatRate, type, value, requires_vat_exemption,
        discount_types.id AS discount_type_id, name AS discount_name, code AS discount_code
      FROM pos_transaction_items lines LEFT JOIN discount_types ON discount_types.id = discount_type_id
      WHERE transaction_id = ? ORDER BY lines.rowid`,
      [id],
    ),
  ]);
  const [sale] = await saleRecords(db, rows);
  return sale ? { ...sale, items: items.map((item) => itemRecord(item, sale.discount_amount > 0)) } : null;
}

/** Older sales only stored it together with the line's share of the sale's discount. */
function ownDiscount(item: ItemRow, isShared: boolean): Centavos {
  if (item.line_discount_amount !== null) return item.line_discount_amount;
  if (!isShared) return item.discount_amount;
  if (item.type === null) return 0;
  const rule = { type: item.type, value: item.value, requiresVatExemption: removesVat(item) };
  return computeDiscount(rule, roundCentavos(item.quantity * item.unit_price), includesVat(item)).discountAmount;
}

/** One page, newest first. The other tables are only joined to its sales. */
export function saleRowsSql(where: string): string {
  return `SELECT sales.*, deciders.name AS decider_name, approvers.name AS approver_name, shift_no,
      discount_types.name AS discount_name, code AS discount_code, customers.name AS account_name, customer_no,
      cashiers.name AS cashier_name,
      (SELECT count(*) FROM pos_transaction_items WHERE transaction_id = sales.id) AS line_count,
      (SELECT total(quantity) FROM pos_transaction_items WHERE transaction_id = sales.id) AS sold,
      (SELECT total(qty) FROM pos_returns JOIN pos_return_items ON return_id = pos_returns.id
        WHERE sale_id = sales.id) AS returned,
      (SELECT json_group_array(json_object(
          'amount', amount / 100.0,
          'reference_no', reference_no,
          'payment_method', json_object(
            'id', ifnull(payment_method_id, 'legacy_' || method), 'name', ${TENDER_NAME}, 'type', method
          )
        ))
        FROM (SELECT * FROM pos_payments WHERE transaction_id = sales.id ORDER BY rowid)) AS payments
    FROM (
      SELECT rowid AS position, * FROM pos_transactions WHERE ${where}
      ORDER BY transacted_at DESC, rowid DESC LIMIT ? OFFSET ?
    ) AS sales
    LEFT JOIN users deciders ON deciders.id = ifnull(void_authorized_by, voided_by)
    LEFT JOIN users approvers ON approvers.id = discount_approved_by
    LEFT JOIN users cashiers ON cashiers.id = cashier_id
    LEFT JOIN shifts ON shifts.id = shift_id
    LEFT JOIN discount_types ON discount_types.id = discount_type_id
    LEFT JOIN customers ON customers.id = customer_id
    ORDER BY transacted_at DESC, position DESC`;
}

/** Sales in the form of the server, without their lines. */
export async function saleRecords(db: AppDbTx, sales: readonly SaleRow[]): Promise<PosTransaction[]> {
  const branch = localBranch(await getStoreSettings(db));
  return sales.map((sale) => saleRecord(sale, branch));
}

function saleRecord(sale: SaleRow, branch: PosTransaction['branch']): PosTransaction {
  return {
    id: sale.id,
    transaction_no: sale.transaction_no,
    transacted_at: sale.transacted_at,
    subtotal: pesos(sale.subtotal),
    discount_amount: pesos(sale.discount_amount),
    tax_amount: pesos(sale.tax_amount),
    vatable_sales: pesos(sale.vatable_sales),
    vat_exempt_sales: pesos(sale.vat_exempt_sales),
    zero_rated_sales: pesos(sale.zero_rated_sales),
    total_amount: pesos(sale.total_amount),
    amount_charged_to_account: pesos(sale.amount_charged_to_account),
    cash_tendered: pesos(sale.cash_tendered),
    amount_tendered: pesos(sale.cash_tendered),
    change_given: pesos(sale.change_given),
    status: sale.status,
    is_offline: false,
    void_status: sale.void_status,
    void_reason: sale.void_reason,
    void_requested_by: sale.void_requested_by,
    void_requested_at: sale.void_requested_at,
    void_authorized_by: personRecord(sale.void_authorized_by ?? sale.voided_by, sale.decider_name),
    void_authorized_at: sale.void_authorized_at,
    voided_at: sale.voided_at,
    voided_by: sale.voided_by,
    discount_approved_by: sale.discount_approved_by,
    discount_approver: personRecord(sale.discount_approved_by, sale.approver_name),
    return_status: returnStatus(sale),
    session_id: sale.shift_id,
    session: sale.shift_id === null ? null : { id: sale.shift_id, session_no: sale.shift_no },
    terminal: { id: LOCAL_TERMINAL.id, name: LOCAL_TERMINAL.name },
    discount_type: discountLabel(sale),
    discount_id_number: sale.discount_id_number,
    customer:
      sale.customer_id === null
        ? null
        : { id: sale.customer_id, first_name: sale.account_name ?? '', last_name: '', customer_no: sale.customer_no },
    customer_name: sale.customer_id === null ? sale.customer_name : null,
    cashier: personRecord(sale.cashier_id, sale.cashier_name ?? ''),
    branch,
    items_count: sale.line_count,
    points_earned: sale.points_earned,
    payments: JSON.parse(sale.payments),
  };
}

function itemRecord(item: ItemRow, isShared: boolean): PosTransactionItem {
  return {
    id: item.id,
    product_id: item.product_id,
    product_name: item.product_name,
    quantity: item.quantity,
    unit: item.unit,
    sell_uom: item.sell_uom,
    pack_size: item.pack_size,
    discount_id_number: item.discount_id_number,
    variant_name: null,
    lot_number: null,
    expiry_date: null,
    unit_price: pesos(item.unit_price),
    discount_amount: pesos(item.discount_amount),
    line_discount_amount: pesos(ownDiscount(item, isShared)),
    line_total: pesos(item.line_total),
    discount_type: discountLabel(item),
  };
}

function personRecord(id: string | null, name: string | null) {
  return id === null || name === null ? null : { id, ...splitName(name) };
}

function discountLabel(row: DiscountLabelRow) {
  const { discount_type_id: id, discount_name: name, discount_code: code } = row;
  return id === null || name === null ? null : { id, name, code };
}

function returnStatus({ sold, returned }: SaleRow): PosTransaction['return_status'] {
  if (returned <= 0) return null;
  return returned >= sold - QTY_TOLERANCE ? 'fully_returned' : 'partially_returned';
}
