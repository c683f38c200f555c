import type { PosCatalogProduct } from './records/PosCatalogProduct';

/** Whether there is nothing left to sell. Services never run out. */
export function isOut({
  is_trackable: isTrackable,
  total_stock: stock,
}: Pick<PosCatalogProduct, 'is_trackable' | 'total_stock'>): boolean {
  return isTrackable !== false && stock <= 0;
}
