import type { Pesos } from '@/rules/money';

/** An expense as requests and replies contain it. */
export interface ExpenseRecord {
  id: string;
  expense_no: string | null;
  description: string;
  amount: Pesos;
  tax_amount: Pesos;
  total_amount: Pesos;
  /** The business day. */
  expense_date: string;
  status: 'approved' | 'voided';
  void_status: 'pending' | 'approved' | 'rejected' | null;
  void_reason: string | null;
  /** Who decided on the latest request to void it. */
  void_authorized_by: ExpensePerson | null;
  vendor: string | null;
  reference_no: string | null;
  notes: string | null;
  deducts_from_till: boolean;
  /** The shift from whose drawer it was paid. */
  pos_session_id: string | null;
  /** Only a server names it. */
  pos_session: { session_no: string } | null;
  category: { id: string; name: string } | null;
  payment_method: { id: string; name: string } | null;
  created_by: ExpensePerson | null;
  approved_at: string;
  rejection_reason: null;
  receipt_images: unknown[];
  created_at: string;
}

interface ExpensePerson {
  id: string;
  first_name: string;
  last_name: string;
}

export interface ExpenseCategoryRecord {
  id: string;
  name: string;
  color: string | null;
  is_active: boolean;
}
