import type { Pesos } from '@/rules/money';

/** A register sale as the backend answers it. */
export interface PosTransaction {
  id: string;
  transaction_no: string;
  transacted_at: string;
  /** After line discounts, before the discount on the whole sale. */
  subtotal: Pesos;
  /** The discount on the whole sale. */
  discount_amount: Pesos;
  tax_amount: Pesos;
  vatable_sales: Pesos;
  vat_exempt_sales: Pesos;
  zero_rated_sales: Pesos;
  total_amount: Pesos;
  amount_charged_to_account: Pesos;
  /** Both are amounts of cash. */
  cash_tendered: Pesos;
  amount_tendered: Pesos;
  change_given: Pesos;
  status: 'completed' | 'voided';
  is_offline: boolean;
  void_status: 'pending' | 'approved' | 'rejected' | null;
  void_reason: string | null;
  void_requested_by: string | null;
  void_requested_at: string | null;
  /** Who approved the void, or turned it down. */
  void_authorized_by: Person | null;
  void_authorized_at: string | null;
  voided_at: string | null;
  voided_by: string | null;
  discount_approved_by: string | null;
  discount_approver: Person | null;
  return_status: 'partially_returned' | 'fully_returned' | null;
  session_id: string | null;
  session: { id: string; session_no: string | null } | null;
  terminal: { id: string; name: string };
  discount_type: DiscountLabel | null;
  discount_id_number: string | null;
  /** The whole name stands in `first_name`. */
  customer: (Person & { customer_no: string | null }) | null;
  /** The name that a walk-in customer gave. */
  customer_name: string | null;
  cashier: Person | null;
  branch: { id: string; name: string } | null;
  items_count: number;
  points_earned: number;
  payments: PosTransactionPayment[];
  /** Only where one sale is answered. */
  items?: PosTransactionItem[];
}

export interface PosTransactionPayment {
  amount: Pesos;
  reference_no: string | null;
  payment_method: { id: string; name: string; type: string };
}

export interface PosTransactionItem {
  id: string;
  product_id: string;
  product_name: string;
  /** Only a server knows these three. */
  variant_name: string | null;
  lot_number: string | null;
  expiry_date: string | null;
  /** In `unit`: packs for a line that sold packs. */
  quantity: number;
  unit: string | null;
  sell_uom: string | null;
  pack_size: number;
  unit_price: Pesos;
  /** Includes the line's share of the discount on the whole sale. */
  discount_amount: Pesos;
  /** Without that share. Of older sales, only right as long as the discount type is unchanged. */
  line_discount_amount: Pesos;
  discount_type: DiscountLabel | null;
  discount_id_number: string | null;
  line_total: Pesos;
}

/** A register sale or an order, as the history lists them together. */
export interface SalesFeedRow {
  id: string;
  reference_no: string | null;
  transacted_at: string;
  customer_name: string | null;
  branch_name: null;
  total_amount: Pesos;
  status: 'completed' | 'voided';
  payment_status: 'paid' | 'partial' | 'unpaid';
  void_status: PosTransaction['void_status'];
  source: 'pos' | 'order';
  item_count: number;
}

interface Person {
  id: string;
  first_name: string;
  last_name: string;
}

interface DiscountLabel {
  id: string;
  name: string;
  code: string | null;
}
