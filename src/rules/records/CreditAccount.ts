import type { Pesos } from '@/rules/money';

import type { CustomerRef } from './CustomerRecord';
import type { OrderInvoice } from './SalesOrder';

/** What a customer may owe, and what they do owe. */
export interface CreditAccount {
  account: {
    /** Below zero if the customer has credit on account. */
    balance: Pesos;
    /** 0 without a limit, as is the remaining credit. */
    credit_limit: Pesos;
    available_credit: Pesos;
    payment_terms: string;
    credit_hold: boolean;
    credit_hold_reason: string | null;
    interest_rate: number;
    grace_period_days: number;
    /** By days past due. */
    aging: { current: Pesos; '1_30': Pesos; '31_60': Pesos; '61_90': Pesos; over_90: Pesos };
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
  debit_amount: Pesos;
  credit_amount: Pesos;
  /** The balance after this entry, in the order of the dates. */
  running_balance: Pesos;
  /** A reversed entry counts as void as well. */
  is_void: boolean;
  can_reverse: boolean;
}

/** The ledger of a period, oldest first. */
export interface CreditStatement {
  opening_balance: Pesos;
  closing_balance: Pesos;
  summary: { total_charges: Pesos; total_payments: Pesos };
  entries: ArLedgerEntry[];
}

/** The statement of account: what was ordered and what was paid, oldest first. */
export interface CustomerStatement {
  customer: CustomerRef;
  total_invoiced: Pesos;
  total_paid: Pesos;
  balance: Pesos;
  invoices: OrderInvoice[];
  payments: { id: string; payment_no: string | null; payment_date: string; amount: Pesos; status: 'completed' }[];
}

export interface CreditLogEntry {
  id: string;
  /** Amounts are in pesos. */
  field_changed: 'balance' | 'credit_limit' | 'payment_terms' | 'interest_rate' | 'grace_period_days' | 'credit_hold';
  old_value: string | null;
  new_value: string | null;
  reason: string | null;
  changed_by: string | null;
  created_at: string;
}
