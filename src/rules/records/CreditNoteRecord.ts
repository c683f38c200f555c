import type { Pesos } from '@/rules/money';

/** Value that the shop owes a customer. */
export interface CreditNoteRecord {
  id: string;
  credit_note_no: string | null;
  customer_id: string;
  status: 'active' | 'partially_applied' | 'applied' | 'expired' | 'void';
  reason: string;
  issue_date: string;
  /** The last business day on which it can be applied, or null. */
  expiry_date: string | null;
  is_expired: boolean;
  amount: Pesos;
  remaining_amount: Pesos;
}

/** All credit notes of a customer. */
export interface CustomerCreditNotes {
  data: CreditNoteRecord[];
  summary: { total_available: Pesos };
}
