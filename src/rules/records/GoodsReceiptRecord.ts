import type { Pesos } from '@/rules/money';

/** A goods receipt as the backend lists it. */
export interface GoodsReceiptRecord {
  id: string;
  receipt_no: string | null;
  supplier_id: string | null;
  supplier: { id: string; name: string } | null;
  /** A server may only know the name of the supplier. */
  supplier_name?: string;
  /** The supplier's own delivery or invoice number. */
  reference_no: string | null;
  received_date: string;
  warehouse_id: string;
  warehouse: { id: string; name: string };
  branch: null;
  status: 'draft' | 'confirmed' | 'cancelled';
  total_amount: Pesos;
  items_count: number;
  notes: string | null;
  created_by: Person | null;
  created_at: string;
  confirmed_by: Person | null;
  confirmed_at: string | null;
  /** As a server may call them. */
  createdBy?: Person;
  confirmedBy?: Person;
}

export interface GoodsReceiptDetail extends GoodsReceiptRecord {
  items: GoodsReceiptItem[];
}

export interface GoodsReceiptItem {
  product_id: string;
  /** The product as it is now, not as it was when the goods arrived. */
  product: {
    id: string;
    name: string;
    sku: string | null;
    barcode: string | null;
    base_unit: string;
    purchase_pack_unit: string | null;
    purchase_pack_size: number | null;
    track_batches: boolean;
    selling_price: Pesos;
    cost_price: Pesos;
    price_levels: LevelPrice[];
    /** As a server may call them. */
    priceLevels?: LevelPrice[];
  };
  /** A server may send them here too. */
  sku?: string | null;
  barcode?: string | null;
  description: string;
  receipt_uom: 'pack' | 'base';
  pack_size: number;
  /** In the received unit, as is the cost. */
  quantity: number;
  unit_cost: Pesos;
  lot_number: string | null;
  expiry_date: string | null;
  price_update: PriceUpdate | null;
  line_total: Pesos;
}

/** New prices that take effect when the receipt is confirmed. */
export interface PriceUpdate<Money extends number = Pesos> {
  selling_price: Money | null;
  price_levels: LevelPrice<Money>[];
}

export interface LevelPrice<Money extends number = Pesos> {
  price_level_id: string;
  price: Money;
  /** A server may send the level itself, with the price inside. */
  id?: string;
  pivot?: { price: Money };
}

/** `first_name` contains the whole name. */
interface Person {
  first_name: string;
  last_name: null;
}
