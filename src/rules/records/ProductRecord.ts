import type { Pesos } from '@/rules/money';

/** A product as the backend answers it. Money is in pesos, prices with VAT; quantities are in the base unit. */
export interface ProductRecord {
  id: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  type: string;
  description: string | null;
  category_id: string | null;
  category: { id: string; name: string | null } | null;
  selling_price: Pesos;
  effective_price: Pesos;
  /** Null for people who may not see costs. */
  cost_price: Pesos | null;
  /** The maximum retail price. */
  mrp: Pesos | null;
  base_unit: string;
  purchase_pack_unit: string | null;
  purchase_pack_size: number;
  /** Below zero after overselling. */
  total_stock: number;
  is_trackable: boolean;
  track_batches: boolean;
  has_variants: boolean;
  variants: VariantRecord[];
  is_active: boolean;
  tax_class: string;
  /** The rate is a percentage. */
  tax_rate: { id: string; name: string; rate: number };
  image_url: string | null;
  drug_detail: DrugDetail | null;
  price_levels_data: ProductLevelPrice[];
  created_at: string;
  updated_at: string;
}

/** Only a server has products with variants, and medicines with details. */
export interface VariantRecord {
  id: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  selling_price: Pesos;
  cost_price: Pesos | null;
  is_active: boolean;
}

export interface DrugDetail {
  generic_name: string | null;
  brand_name: string | null;
  dosage_form: string | null;
  strength: string | null;
  route_of_administration: string | null;
  therapeutic_class: string | null;
  manufacturer: string | null;
  requires_prescription: boolean;
  controlled_substance: boolean;
  controlled_class: string | null;
}

export interface ProductLevelPrice {
  /** Set for the price of a variant, which only a server sends. */
  variant_id?: string | null;
  price_level_id: string;
  price_level_name: string;
  price_level_code: string | null;
  price_level_description: string | null;
  is_default: boolean;
  price: Pesos;
}

/** A lot as the product's own pages list it. */
export interface LotRecord {
  id: string;
  batch_no: string | null;
  lot_number: string;
  received_date: string;
  expiry_date: string | null;
  remaining_quantity: number;
  received_quantity: number;
  cost_per_unit: Pesos | null;
  is_active: boolean;
  is_reserved: boolean;
  branch: { id: string; name: string } | null;
}
