import type { Pesos } from '@/rules/money';

/** A line of a sale or an order whose goods can be returned. */
export interface ReturnableLine {
  /** The id by which a return names the line. */
  id: string;
  product_name: string;
  unit: string | null;
  quantity: number;
  /** The quantity that no return has taken or requested. */
  returnable_quantity: number;
  unit_price: Pesos;
  /** What was paid for the line, and how much of that was returned: together they give the value of the rest. */
  line_total: Pesos;
  refunded_amount: Pesos;
  /** The lots that the line was sold from, if there were any. */
  batch?: { lot_number: string | null } | null;
  /** Only a server sends these. */
  product?: { name: string };
  variant?: { name: string } | null;
  variant_name?: string | null;
  product_batch_id?: string | null;
}

/** The result of a request to return goods. */
export interface ReturnOutcome {
  id: string;
  /** Null until a manager has approved the return. */
  return_no: string | null;
  approval_status: 'approved' | 'pending' | 'rejected';
  total_return_value: Pesos;
}

/** A return of a register sale, as the sale shows it. */
export interface SaleReturn extends ReturnOutcome {
  reason: string;
  requested_at: string;
  created_at: string;
  items: { product_name: string; quantity_returned: number }[];
}

/** A return of an order, as the order shows it. */
export interface OrderReturn extends SaleReturn {
  credit_action: string;
  items: ReturnedItem[];
  /** Who approved the return, or turned it down. */
  approved_by: { first_name: string; last_name: string } | null;
  rejection_reason: string | null;
}

export interface ReturnedItem {
  product_name: string;
  /** As a server may send its name. */
  product?: { name: string };
  quantity_returned: number;
  return_value: Pesos;
}

/** The returns of one document, the newest first. */
export interface ReturnHistory<Return extends SaleReturn> {
  data: Return[];
  summary: { return_count: number; total_returned_value: Pesos };
}

/** A return in the list of all of them. */
export interface ReturnListRow {
  id: string;
  source: 'order' | 'pos';
  /** Empty until a manager has approved the return. */
  return_no: string;
  /** The number of the sale or order. */
  reference_no: string | null;
  reference_id: string;
  customer_name: string | null;
  reason: string;
  credit_action: string;
  total_return_value: Pesos;
  status: 'pending' | 'completed' | 'rejected';
  requested_at: string;
  /** As a server may call it. */
  created_at?: string;
}
