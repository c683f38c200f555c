import { findByCode, isSharedCode } from '@/client/register/catalogueList';
import type { PosCatalogProduct } from '@/rules/records/PosCatalogProduct';
import { roundQty } from '@/rules/roundQty';
import type { CartLine } from '@/screens/pos/cart/CartLine';
import type { Shortage } from '@/screens/pos/cart/useCartStore';

/** A small shop sees all of its products at once. */
const SMALL_CATALOGUE = 50;

/** How many of a product are in the cart, whatever their units. */
export function inCart(lines: readonly CartLine[], productId: string): number {
  let count = 0;
  for (const line of lines) if (line.productId === productId) count += line.qty;
  return roundQty(count);
}

/** Picks the first product with this code, if there is one. */
export function pickByCode(
  products: readonly PosCatalogProduct[],
  code: string,
  pick: (product: PosCatalogProduct) => Shortage,
): { product: PosCatalogProduct; shortage: Shortage } | null {
  const product = findByCode(products, code);
  if (!product) return null;
  const shortage = pick(product);
  const isShared = shortage !== null && isSharedCode(products, code);
  return { product, shortage: isShared ? `${shortage}. Other products share this code.` : shortage };
}

export function isSmallCatalogue(products: number, local: boolean): boolean {
  return local && products > 0 && products <= SMALL_CATALOGUE;
}

/** The narrowest window with room for the cart beside the products. */
export const WIDE = 900;
export const CART_WIDTH = 380;

function roomForCards(windowWidth: number): number {
  return windowWidth - (windowWidth >= WIDE ? CART_WIDTH : 0);
}

/** How many cards fit side by side: fewer with larger letters, and one where half a phone would break long words. */
export function columnsOf(windowWidth: number, letterScale: number): number {
  const least = letterScale > 1.5 ? 1 : 2;
  // Small tablets have four beside the cart.
  const card = (windowWidth >= WIDE ? 160 : 170) * Math.max(1, letterScale);
  return Math.max(least, Math.min(5, Math.floor(roomForCards(windowWidth) / card)));
}

/** The narrowest card, with the space around it, on which the stock can be read beside a price. */
const ROOMY_CARD = 150;

/** Whether the stock stands below the price on all cards, which are higher then. */
export function isNarrowCard(windowWidth: number, letterScale: number): boolean {
  return letterScale > 1 || roomForCards(windowWidth) / columnsOf(windowWidth, letterScale) < ROOMY_CARD;
}
