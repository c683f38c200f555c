import type { Pesos } from '@/rules/money';

/** A product, variant, branch or warehouse that a record refers to. */
interface Named {
  id: string;
  name: string;
}

/** The stock of a product. Quantities are in base units, as in all records of this file. */
export interface StockLevelRecord {
  id: string;
  product_id: string;
  variant_id: string | null;
  warehouse_id: string;
  qty_on_hand: number;
  qty_reserved: number;
  reorder_point: number | null;
  is_low: boolean;
  product: Named & { sku: string | null; barcode: string | null };
  warehouse: Named;
}

/** The stock of a product in one warehouse, for the product's own page. */
export interface ProductStockRecord {
  id: string;
  product_id: string;
  branch: Named;
  warehouse: Named | null;
  warehouse_id: string | null;
  variant: Named | null;
  qty_on_hand: number;
  qty_reserved: number;
  reorder_point: number;
  /** Null for people who may not see costs. */
  avg_cost: Pesos | null;
}

export interface MovementRecord {
  id: string;
  product_id: string;
  product: Named;
  variant: Named | null;
  type: string;
  /** Negative for goods that left the stock. */
  qty: number;
  qty_before: number;
  qty_after: number;
  warehouse: Named;
  reference_type: string | null;
  reference_id: string | null;
  lot_number: string | null;
  /** A server may name the lot here instead. */
  batch?: { lot_number: string | null };
  transacted_at: string;
  created_by: Person | null;
  notes: string | null;
}

export interface AdjustmentRecord {
  id: string;
  adjustment_no: string | null;
  status: string;
  adjustment_type: 'count_correction' | 'batch_correction';
  /** Negative for missing goods. */
  quantity: number;
  /** Both quantities are null until the adjustment is approved. */
  qty_before: number | null;
  qty_after: number | null;
  product: Named;
  variant: Named | null;
  branch: Named | null;
  warehouse: Named;
  batch: { id: string; batch_no: string | null; lot_number: string | null } | null;
  reason: string;
  review_notes: string | null;
  requested_by: Person | null;
  reviewed_by: Person | null;
  requested_at: string;
  reviewed_at: string | null;
}

/** The stock of a product that can be counted. */
export interface LotsToAdjust {
  data: LotToAdjust[];
  inventory_total: number;
  has_batches: boolean;
}

export interface LotToAdjust {
  id: string;
  batch_no: string;
  lot_number: string;
  expiry_date: string | null;
  remaining_quantity: number;
  variant_id: string | null;
  variant_name: string | null;
  is_expired: boolean;
  has_pending_count: boolean;
}

export interface ExpiringLotRecord {
  id: string;
  product_id: string;
  product: Named & { base_unit: string };
  lot_number: string;
  batch_no: string;
  expiry_date: string;
  /** 0 on the last day, negative afterwards. */
  days_until_expiry: number;
  urgency_level: string;
  remaining_quantity: number;
  warehouse_id: string;
  warehouse: Named;
  has_pending_disposal: boolean;
}

/** The number of lots in each period before their expiry. The periods overlap. */
export type ExpirySummary = Record<'expired' | 'critical' | 'warning' | 'monitor' | 'pending_approval', number>;

interface Person {
  first_name: string;
  last_name: string | null;
}
