/** Goods that went to a recipient or came back from one, by lot. */
export interface DistributionRecord {
  id: string;
  /** Null for goods outside lots. */
  product_batch_id: string | null;
  product_id: string;
  product_name: string;
  variant_name: null;
  product_generic_name: null;
  category_name: string | null;
  lot_number: string | null;
  expiry_date: string | null;
  /** In the base unit; below zero for a return. */
  quantity: number;
  unit: string;
  channel: 'pos' | 'order' | 'return';
  recipient_name: string;
  recipient_license_no: string | null;
  recipient_contact: string | null;
  recipient_address: string | null;
  customer_id: string | null;
  reference_no: string | null;
  branch_name: string;
  warehouse_name: string;
  distributed_at: string;
  is_recalled: boolean;
}

/** Where one lot came from and where it went. */
export interface BatchTrace {
  batch: {
    id: string;
    batch_no: string;
    lot_number: string;
    expiry_date: string | null;
    received_quantity: number;
    remaining_quantity: number;
    received_date: string;
    supplier: string | null;
    is_active: boolean;
    category_name: string | null;
    product: { id: string; name: string; generic_name: null };
    variant: null;
    warehouse: { id: string; name: string };
    /** Sales less returns. */
    total_distributed: number;
  };
  recall: { recall_notes: string; recalled_at: string } | null;
  summary: { total_recipients: number; total_transactions: number };
  /** Oldest first. */
  distributions: DistributionRecord[];
}
