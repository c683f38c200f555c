import type { CustomerRef } from './CustomerRecord';
import type { PaidWithNote } from './PaymentReceiptData';

/** A payment of a customer with the orders that it paid. Money is in pesos. */
export interface CollectionRecord {
  id: string;
  collection_no: string | null;
  payment_ids: string[];
  customer: CustomerRef | null;
  payment_date: string;
  created_at: string;
  payment_method: { name: string };
  reference_no: string | null;
  collection_total: number;
  /** Only in a server's list of checks. */
  check_total?: number;
  source_ref?: string;
  /** The part that went to orders. The rest stays on the account. */
  applied_total: number;
  cash_total: number;
  credit_note_total: 0;
  change: number;
  invoice_count: number;
  bank_name: string | null;
  account_name: string | null;
  account_number: string | null;
  check_number: string | null;
  check_date: string | null;
  credit_notes: PaidWithNote[];
  signature: string | null;
  status: 'completed' | 'void';
  allocations: {
    payment_id: string;
    invoice_id: string;
    order_id: string;
    payment_no: string | null;
    invoice_no: string | null;
    amount: number;
    payment_date: string;
  }[];
}
