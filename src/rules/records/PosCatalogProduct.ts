import type { Pesos } from '@/rules/money';

/** A product in the register's copy of the catalogue. Money is in pesos, prices include VAT. */
export interface PosCatalogProduct {
  id: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  category: string | null;
  price: Pesos;
  /** Null where no VAT is charged; the rate is a percentage. */
  tax_rate: { id: string; rate: number } | null;
  /** Exactly false for services and anything else without stock. */
  is_trackable?: boolean;
  track_batches: boolean;
  base_unit: string | null;
  purchase_pack_unit: string | null;
  purchase_pack_size: number | null;
  /** Base units that may be sold. */
  total_stock: number;
  click_type: 'direct' | 'batch' | 'variant';
  has_variants: boolean;
  pool_batch_id: string | null;
  price_tiers: PriceTier[];
  /** Only a server sends some. */
  variants: CatalogVariant[];
  /** First expiry first. */
  batches: CatalogLot[];
}

export interface CatalogVariant {
  id: string;
  name: string;
  price: Pesos;
  price_tiers: PriceTier[];
  available_stock: number;
  has_batches: boolean;
  pool_batch_id: string | null;
  batches: CatalogLot[];
  sku: string | null;
  barcode: string | null;
}

export interface CatalogLot {
  id: string;
  lot_number: string | null;
  expiry_date: string | null;
  /** In base units. */
  remaining_quantity: number;
}

export interface PriceTier {
  price_level_id: string;
  name: string;
  code: string | null;
  price: Pesos;
  is_default: boolean;
}

export interface ProductSyncPage {
  data: PosCatalogProduct[];
  removed_ids: string[];
  server_time: string;
  current_page: number;
  last_page: number;
  total: number;
}
