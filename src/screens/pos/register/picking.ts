import type { PosCatalogProduct } from '@/rules/records/PosCatalogProduct';
import { roundQty } from '@/rules/roundQty';
import type { CartLine } from '@/screens/pos/cart/CartLine';
import type { Added } from '@/screens/pos/cart/useCartStore';

/** What became of a pick. Null: the cashier still has to choose. */
export type Picked = Added | null;

/** A small shop sees all that it sells at once. */
const SMALL_CATALOGUE = 50;

/** Whether there is nothing left to sell. Services never run out. */
export function isOut({
  is_trackable: isTrackable,
  total_stock: stock,
}: Pick<PosCatalogProduct, 'is_trackable' | 'total_stock'>): boolean {
  return isTrackable !== false && stock <= 0;
}

/** How many of a product are in the cart, whatever their units. */
export function inCart(lines: readonly CartLine[], productId: string): number {
  let count = 0;
  for (const line of lines) if (line.productId === productId) count += line.qty;
  return roundQty(count);
}

/** Why a pick added nothing. */
export function refusal(picked: Picked, name: string): string | null {
  if (picked === 'limit') return `No more ${name} in stock`;
  return picked === 'out' ? `${name} is out of stock` : null;
}

export function isSmallCatalogue(products: number, local: boolean): boolean {
  return local && products > 0 && products <= SMALL_CATALOGUE;
}

/** How many cards stand side by side. */
export function columnsOf(windowWidth: number): number {
  return Math.max(2, Math.min(5, Math.floor(windowWidth / 170)));
}
