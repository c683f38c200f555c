import type { Pesos } from '@/rules/money';

import type { CustomerRef } from './CustomerRecord';
import type { PaidWithNote } from './PaymentReceiptData';

/** A payment of a customer with the orders that it paid. */
export interface CollectionRecord {
  id: string;
  collection_no: string | null;
  payment_ids: string[];
  customer: CustomerRef | null;
  payment_date: string;
  created_at: string;
  payment_method: { name: string };
  reference_no: string | null;
  collection_total: Pesos;
  /** Only in a server's list of checks. */
  check_total?: Pesos;
  source_ref?: string;
  /** The part that went to orders. The rest stays on the account. */
  applied_total: Pesos;
  cash_total: Pesos;
  credit_note_total: 0;
  change: Pesos;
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
    amount: Pesos;
    payment_date: string;
  }[];
}
