import type { Pesos } from '@/rules/money';

/** A request that waits for a manager's decision. */
export interface ApprovalRecord {
  type: string;
  type_label: string;
  id: string;
  reference_no: string | null;
  description: string | null;
  detail: string | null;
  amount: Pesos | null;
  requested_by: string | null;
  requested_at: string | null;
  status: string;
  approve_url: string;
  reject_url: string;
  can_review: boolean;
}

export interface ApprovalCounts {
  total: number;
  stock_adjustments: number;
  disposals: number;
  pos_voids: number;
  purchase_orders: number;
  expenses: number;
  expense_voids: number;
  order_returns: number;
}
