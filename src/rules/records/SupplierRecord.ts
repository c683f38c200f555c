/** A supplier as the backend answers it. */
export interface SupplierRecord {
  id: string;
  name: string;
  contact_person: string | null;
  phone: string | null;
  email: string | null;
  tin: string | null;
  address: string | null;
  notes: string | null;
  is_active: boolean;
  /** Without the cancelled ones. */
  goods_receipts_count: number;
}
