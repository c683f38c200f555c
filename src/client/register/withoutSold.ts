import type { CatalogLot, PosCatalogProduct } from '@/rules/records/PosCatalogProduct';
import { roundQty } from '@/rules/roundQty';

export interface StockDecrement {
  productId: string;
  variantId: string | null;
  batchId: string | null;
  /** In the unit that was sold. */
  qty: number;
  sellUom: 'base' | 'pack';
}

/** The product with less stock: its own, its variant's and its lot's. */
export function withoutSold(product: PosCatalogProduct, sold: StockDecrement): PosCatalogProduct {
  const quantity = sold.qty * (sold.sellUom === 'pack' ? product.purchase_pack_size || 1 : 1);
  const less = (stock: number) => Math.max(0, roundQty(stock - quantity));
  const lessOfLot = (lots: CatalogLot[]) =>
    lots.map((lot) => (lot.id === sold.batchId ? { ...lot, remaining_quantity: less(lot.remaining_quantity) } : lot));
  return {
    ...product,
    total_stock: less(product.total_stock),
    batches: lessOfLot(product.batches),
    variants: product.variants.map((variant) => ({
      ...variant,
      available_stock: variant.id === sold.variantId ? less(variant.available_stock) : variant.available_stock,
      batches: lessOfLot(variant.batches),
    })),
  };
}
