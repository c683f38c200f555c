/** A discount type as the backend answers it. */
export interface DiscountTypeRecord {
  id: string;
  name: string;
  code: string | null;
  type: 'percentage' | 'fixed_amount';
  /** A percentage, or pesos. It may arrive as text. */
  value: number | string;
  requires_vat_exemption: boolean;
  requires_id: boolean;
  requires_approval: boolean;
  is_active: boolean;
  applies_to?: 'transaction' | 'line_item';
  id_label: string | null;
  id_placeholder: string | null;
  sort_order: number;
  value_display?: string;
  description?: string | null;
  /** The modules that offer it; an empty list stands for all. */
  modules_visibility?: string[];
  is_philhealth?: boolean;
  is_system?: boolean;
}

export interface DiscountSyncPage {
  data: DiscountTypeRecord[];
  removed_ids: string[];
  server_time: string;
}
