import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import type { Pesos } from '@/rules/money';
import type { DistributionRecord } from '@/rules/records/DistributionRecord';
import type { VariantRecord } from '@/rules/records/ProductRecord';
import type { ProductStockRecord } from '@/rules/records/StockRecords';
import { nameOf, num, numOrNull, pageOf, record, str, text, type Page } from '@/rules/wire';

/** What a product has at one place. */
export interface InventoryRow {
  id: string;
  branch: string | null;
  warehouse: string | null;
  warehouseId: string | null;
  variant: string | null;
  onHand: number;
  reserved: number;
  reorderPoint: number;
  avgCost: Pesos | null;
  isLow: boolean;
}

export interface ProductVariant {
  id: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  sellingPrice: Pesos;
  costPrice: Pesos | null;
  isActive: boolean;
}

/** Goods of a product that went to a recipient. */
export interface ProductDistributionEntry {
  id: string;
  recipient: string;
  ref: string | null;
  lot: string | null;
  qty: number;
  at: string | null;
}

export async function fetchProductInventory(id: string): Promise<InventoryRow[]> {
  const { data } = await api.get<unknown>(EP.PRODUCTS.INVENTORY(id));
  return pageOf(data, mapInventoryRow).rows;
}

export async function fetchProductVariants(id: string): Promise<ProductVariant[]> {
  const { data } = await api.get<unknown>(`${EP.PRODUCTS.ONE(id)}/variants`);
  return pageOf(data, mapVariant).rows;
}

export async function fetchProductDistribution(id: string): Promise<Page<ProductDistributionEntry>> {
  const { data } = await api.get<unknown>(EP.PRODUCTS.DISTRIBUTION(id), { params: { per_page: 50 } });
  return pageOf(data, mapDistribution);
}

function mapInventoryRow(wire: unknown): InventoryRow {
  const row = record<ProductStockRecord>(wire);
  const onHand = num(row.qty_on_hand);
  const reorderPoint = num(row.reorder_point);
  return {
    id: text(row.id),
    branch: nameOf(row.branch),
    warehouse: nameOf(row.warehouse),
    warehouseId: text(row.warehouse_id) || null,
    variant: nameOf(row.variant),
    onHand,
    reserved: num(row.qty_reserved),
    reorderPoint,
    avgCost: numOrNull(row.avg_cost),
    isLow: onHand <= reorderPoint,
  };
}

function mapVariant(wire: unknown): ProductVariant {
  const variant = record<VariantRecord>(wire);
  return {
    id: text(variant.id),
    name: text(variant.name),
    sku: str(variant.sku),
    barcode: str(variant.barcode),
    sellingPrice: num(variant.selling_price),
    costPrice: numOrNull(variant.cost_price),
    isActive: variant.is_active !== false,
  };
}

function mapDistribution(wire: unknown): ProductDistributionEntry {
  const entry = record<DistributionRecord>(wire);
  return {
    id: text(entry.id),
    recipient: str(entry.recipient_name) ?? 'Recipient',
    ref: str(entry.reference_no),
    lot: str(entry.lot_number),
    qty: num(entry.quantity),
    at: str(entry.distributed_at),
  };
}
