import type { Pesos } from '@/rules/money';

/** A register shift as the backend answers it. */
export interface PosSession {
  id: string;
  session_no: string | null;
  terminal_id: string;
  cashier_id: string;
  branch_id: string;
  opening_cash: Pesos;
  status: 'open' | 'closed';
  opened_at: string;
  closed_at: string | null;
  notes: string | null;
  /** A server may leave it out. */
  terminal: { id: string; name: string; code: string; warehouse_id: string | null } | null;
  cashier: { id: string; first_name: string; last_name: string } | null;
  transactions_count: number;
  total_sales: Pesos;
  /** Only a closed shift has these three. */
  closing_cash?: Pesos;
  expected_cash?: Pesos;
  /** Counted minus expected. */
  cash_variance?: Pesos;
}

/** What a shift sold, and how much its drawer should contain, in pesos. */
export interface PosSessionSummary {
  transaction_count: number;
  void_count: number;
  /** Without cash refunds. */
  total_sales: Pesos;
  gross_sales: Pesos;
  refund_count: number;
  refund_amount: Pesos;
  void_amount: Pesos;
  opening_cash: Pesos;
  expected_cash: Pesos;
  /** Paid out of the drawer. */
  cash_expenses: Pesos;
  sales_by_method: { name: string; type: string; amount: Pesos }[];
}
