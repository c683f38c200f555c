import type { SellUnit } from '@/rules/sellUnit';

/** The pack in which a product is sold: the one it is bought in, else the smallest that is defined. */
export function packUnit(
  uoms: readonly SellUnit[],
  product: { purchase_pack_size: number | null; purchase_pack_unit: string | null },
): SellUnit | null {
  const packSize = product.purchase_pack_size ?? 0;
  const defined = (packSize > 1 && uoms.find((uom) => uom.packSize === packSize)) || uoms[0];
  if (defined) return defined;
  if (packSize <= 1) return null;
  return { uomId: null, name: product.purchase_pack_unit?.trim() || 'pack', packSize, explicitPrice: null };
}
