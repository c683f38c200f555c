import type { CustomerRef } from './CustomerRecord';
import type { OrderInvoice } from './SalesOrder';

/** What a customer may owe, and what they do owe. Money is in pesos. */
export interface CreditAccount {
  account: {
    /** Below zero if the customer has credit on account. */
    balance: number;
    /** 0 without a limit, as is the remaining credit. */
    credit_limit: number;
    available_credit: number;
    payment_terms: string;
    credit_hold: boolean;
    credit_hold_reason: string | null;
    interest_rate: number;
    grace_period_days: number;
    /** By days past due. */
    aging: { current: number; '1_30': number; '31_60': number; '61_90': number; over_90: number };
  };
  /** Newest first. */
  recent_entries: ArLedgerEntry[];
}

/** What changed a customer's balance. */
export interface ArLedgerEntry {
  id: string;
  entry_no: string | null;
  entry_type: string;
  transaction_date: string;
  description: string | null;
  /** The number of the order, payment, credit note, return or reversed entry that caused it. */
  reference_no: string | null;
  debit_amount: number;
  credit_amount: number;
  /** The balance after this entry, in the order of the dates. */
  running_balance: number;
  /** A reversed entry counts as void as well. */
  is_void: boolean;
  can_reverse: boolean;
}

/** The ledger of a period, oldest first. */
export interface CreditStatement {
  opening_balance: number;
  closing_balance: number;
  summary: { total_charges: number; total_payments: number };
  entries: ArLedgerEntry[];
}

/** The statement of account: what was ordered and what was paid, oldest first. */
export interface CustomerStatement {
  customer: CustomerRef;
  total_invoiced: number;
  total_paid: number;
  balance: number;
  invoices: OrderInvoice[];
  payments: { id: string; payment_no: string | null; payment_date: string; amount: number; status: 'completed' }[];
}

export interface CreditLogEntry {
  id: string;
  field_changed: 'credit_limit' | 'payment_terms' | 'interest_rate' | 'grace_period_days' | 'credit_hold';
  old_value: string | null;
  new_value: string | null;
  reason: string | null;
  changed_by: string | null;
  created_at: string;
}
