import type { PosCatalogProduct } from '@/rules/records/PosCatalogProduct';

/** A product as the register stores it, named after its id. */
export function catalogProduct(id: string, fields: Partial<PosCatalogProduct> = {}): PosCatalogProduct {
  return {
    id,
    name: id,
    sku: null,
    barcode: null,
    category: null,
    price: 10,
    tax_rate: { id: 'vat12', rate: 12 },
    is_trackable: true,
    track_batches: false,
    base_unit: 'pc',
    purchase_pack_unit: 'box',
    purchase_pack_size: 24,
    total_stock: 100,
    click_type: 'direct',
    has_variants: false,
    pool_batch_id: null,
    price_tiers: [],
    variants: [],
    batches: [],
    ...fields,
  };
}
