import type { Pesos } from '@/rules/money';

import type { CustomerRef } from './CustomerRecord';
import type { BranchRecord } from './SettingsRecords';

/** An order as lists show it. */
export interface SalesOrder {
  id: string;
  order_no: string | null;
  /** A cancelled order either was a draft or has `voided_at`. */
  status: 'pending' | 'confirmed' | 'processing' | 'shipped' | 'delivered' | 'cancelled';
  return_status: 'none' | 'partially_returned' | 'fully_returned';
  order_date: string;
  expected_delivery_date: string | null;
  delivered_at: string | null;
  total: Pesos;
  amount_paid: Pesos;
  amount_due: Pesos;
  payment_status: 'unpaid' | 'partial' | 'paid';
  due_date: string | null;
  terms: string | null;
  is_overdue: boolean;
  customer: CustomerRef | null;
  /** Only a server has one. */
  invoice: OrderSettlement | null;
}

export interface SalesOrderDetail extends SalesOrder {
  customer_id: string;
  subtotal: Pesos;
  /** The discount on the whole order. */
  discount_amount: Pesos;
  discount_type: { id: string; name: string | null; code: string | null } | null;
  discount_id_number: string | null;
  shipping_amount: 0;
  tax_amount: Pesos;
  vatable_sales: Pesos;
  vat_exempt_sales: Pesos;
  notes: string | null;
  void_reason: string | null;
  voided_at: string | null;
  created_at: string;
  created_by: OrderPerson | null;
  /** As a server may call it. */
  createdBy?: OrderPerson;
  discount_approved_by: OrderPerson | null;
  warehouse: null;
  branch: null;
  items: SalesOrderItem[];
  /** Null for a draft. */
  settlement: OrderSettlement | null;
  /** Only a server has some. */
  invoices: OrderSettlement[];
}

export interface SalesOrderItem {
  id: string;
  product: { id: string; name: string; base_unit: string | null };
  description: string;
  /** In `unit`: packs for a line that sold packs. */
  quantity: number;
  unit: string | null;
  unit_price: Pesos;
  /** Includes the line's share of the discount on the whole order. */
  discount_amount: Pesos;
  line_total: Pesos;
  returned_quantity: number;
  /** The lots that a draft's goods will come from, and those of a sold order came from. Only a device sends them. */
  batches?: SoldLot[];
  /** Only a server sends these. */
  variant?: { name: string } | null;
  batch?: { batch_no: string | null; lot_number: string | null; expiry_date: string | null } | null;
  lot_number?: string | null;
  price_level?: { name: string } | null;
  priceLevel?: { name: string } | null;
}

export interface SoldLot {
  lot_number: string;
  expiry_date: string | null;
}

/** The order in place of its invoice, which local mode doesn't have. */
export interface OrderInvoice {
  id: string;
  invoice_no: string | null;
  order_id: string;
  customer_id: string;
  issue_date: string;
  due_date: string;
  terms: string;
  subtotal: Pesos;
  discount_amount: Pesos;
  tax_amount: Pesos;
  vatable_sales: Pesos;
  vat_exempt_sales: Pesos;
  total: Pesos;
  amount_paid: Pesos;
  amount_due: Pesos;
  status: 'void' | 'paid' | 'overdue' | 'partial' | 'sent';
  void_status: null;
  void_reason: string | null;
  void_requested_at: string | null;
  created_at: string;
}

export interface OrderSettlement extends OrderInvoice {
  payments: OrderPayment[];
}

/** What a payment or a credit note paid of the order. */
export interface OrderPayment {
  id: string;
  payment_method: { name: string };
  /** As a server may call it. */
  paymentMethod?: { name: string };
  amount: Pesos;
  change_amount: Pesos;
  /** Only money is tendered. */
  cash_tendered?: Pesos;
  reference_no: string | null;
  /** Tells a credit note from money. */
  credit_note_no?: string | null;
  payment_date: string;
  created_by: OrderPerson | null;
}

/** The printable version. */
export interface OrderDocument extends OrderSettlement {
  notes: string | null;
  customer: CustomerRef | null;
  order: { order_no: string | null };
  /** Only a server has one. */
  branch: BranchRecord | null;
  created_by: OrderPerson | null;
  /** As a server may call it. */
  createdBy?: OrderPerson;
  items: SalesOrderItem[];
}

export interface CreditCheckResult {
  /** The customer has a limit. */
  applicable: boolean;
  allowed: boolean;
  credit_limit: Pesos;
  /** What the customer already owes. */
  outstanding: Pesos;
  order_total: Pesos;
  over_by: Pesos;
}

interface OrderPerson {
  first_name: string;
  last_name: string;
}
