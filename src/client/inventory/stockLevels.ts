import { api } from '@/client/http/api';
import type { StockLevelRecord } from '@/rules/records/StockRecords';
import { num, numOrNull, pageOf, record, str, text, type Page } from '@/rules/wire';

export type StockFilter = '' | 'low' | 'out';

/** What the shop has of a product. */
export type StockRowModel = ReturnType<typeof mapStockRow>;

export interface LowStockCounts {
  /** Some are left. */
  low: number;
  out: number;
}

interface StockQuery {
  page?: number;
  search?: string;
  filter?: StockFilter;
}

export async function fetchStockLevels({ page = 1, search, filter }: StockQuery = {}): Promise<Page<StockRowModel>> {
  const { data } = await api.get<unknown>('/inventory', {
    params: {
      page,
      per_page: 30,
      search: search || undefined,
      low_stock: filter === 'low' ? 1 : undefined,
      out_of_stock: filter === 'out' ? 1 : undefined,
    },
  });
  return pageOf(data, mapStockRow);
}

export async function fetchLowStockCount(): Promise<LowStockCounts> {
  const { data } = await api.get<unknown>('/inventory/low-stock');
  const counts = record<{ count: number; out_of_stock_count: number }>(data);
  return { low: num(counts.count), out: num(counts.out_of_stock_count) };
}

export function mapStockRow(wire: unknown) {
  const row = record<StockLevelRecord>(wire);
  const product = record(row.product);
  const warehouse = record(row.warehouse);
  const qtyOnHand = num(row.qty_on_hand);
  const qtyReserved = num(row.qty_reserved);
  const reorderPoint = numOrNull(row.reorder_point);
  const sku = str(product.sku);
  return {
    id: text(row.id),
    productId: text(product.id) || text(row.product_id) || text(row.id),
    variantId: str(row.variant_id),
    warehouseId: str(row.warehouse_id) ?? str(warehouse.id),
    name: str(product.name) ?? 'Product',
    sku,
    code: str(product.barcode) ?? sku,
    warehouse: str(warehouse.name),
    qtyOnHand,
    qtyReserved,
    available: qtyOnHand - qtyReserved,
    reorderPoint,
    isLow: typeof row.is_low === 'boolean' ? row.is_low : qtyOnHand > 0 && qtyOnHand <= (reorderPoint ?? 0),
    isOut: qtyOnHand <= 0,
    isNegative: qtyOnHand < 0,
  };
}
