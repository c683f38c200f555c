/** A register shift as the backend answers it. Money is in pesos. */
export interface PosSession {
  id: string;
  session_no: string | null;
  terminal_id: string;
  cashier_id: string;
  branch_id: string;
  opening_cash: number;
  status: 'open' | 'closed';
  opened_at: string;
  closed_at: string | null;
  notes: string | null;
  /** A server may leave it out. */
  terminal: { id: string; name: string; code: string; warehouse_id: string | null } | null;
  cashier: { id: string; first_name: string; last_name: string } | null;
  transactions_count: number;
  total_sales: number;
  /** Only a closed shift has these three. */
  closing_cash?: number;
  expected_cash?: number;
  /** Counted minus expected. */
  cash_variance?: number;
}

/** What a shift sold, and how much its drawer should contain, in pesos. */
export interface PosSessionSummary {
  transaction_count: number;
  void_count: number;
  /** Without cash refunds. */
  total_sales: number;
  gross_sales: number;
  refund_count: number;
  refund_amount: number;
  void_amount: number;
  opening_cash: number;
  expected_cash: number;
  /** Paid out of the drawer. */
  cash_expenses: number;
  sales_by_method: { name: string; type: string; amount: number }[];
}
