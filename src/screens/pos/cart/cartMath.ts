import type { DiscountTypeRecord } from '@/rules/records/DiscountTypeRecord';
import type { CatalogLot, CatalogVariant, PosCatalogProduct, PriceTier } from '@/rules/records/PosCatalogProduct';
import { fmt } from '@/rules/fmt';
import { pesos, pesosToCentavos, roundCentavos } from '@/rules/money';
import { unitCeiling } from '@/rules/sellUnit';

import type { CartDiscount, CartLine } from './CartLine';

const VAT_INCLUSIVE = 1.12;
export const LONGEST_NAME = 150;

type Sold = Pick<CartLine, 'sellUom' | 'packSize'>;

export function uomMultiplier(sellUom: CartLine['sellUom'], packSize: number | null): number {
  return sellUom === 'pack' && packSize !== null && packSize > 0 ? packSize : 1;
}

export function convertPriceBetweenUnits(price: number, fromMultiplier: number, toMultiplier: number): number {
  return fromMultiplier <= 0 ? price : round2((price / fromMultiplier) * toMultiplier);
}

/** In base units. An unreadable stock figure sets no limit, and the backend has the final say. */
export function availableStock(
  product: PosCatalogProduct,
  variant: CatalogVariant | null,
  lot: CatalogLot | null,
  allowOversell = false,
): number {
  if (allowOversell || product.is_trackable === false) return Infinity;
  const stock: unknown = lot?.remaining_quantity ?? variant?.available_stock ?? product.total_stock;
  const number = typeof stock === 'string' ? Number.parseFloat(stock) : stock;
  return typeof number === 'number' && Number.isFinite(number) ? number : Infinity;
}

export function capQty(quantity: number, cap: number): number {
  return Math.min(quantity, cap);
}

/** Loose goods can be sold to the last gram, packs only whole. */
export function lineMaxQty({ maxBaseQty, sellUom, packSize }: Sold & Pick<CartLine, 'maxBaseQty'>): number {
  const multiplier = uomMultiplier(sellUom, packSize);
  return multiplier === 1 || maxBaseQty === Infinity ? maxBaseQty : unitCeiling(maxBaseQty, multiplier);
}

/** Why the quantity of a line can't go up. */
export function stockLimit(line: CartLine): string {
  const place = line.lotNumber !== null && line.batches.length > 1 ? 'in this lot' : 'in stock';
  return ['Only', fmt.qty(lineMaxQty(line)), unitLabel(line), place].filter(Boolean).join(' ');
}

/** Why a line is empty: the stock is less than one pack. The cart can't be charged like this. */
export function tooLittle(line: CartLine): string | null {
  return line.qty > 0 ? null : `Not enough in stock for 1 ${unitLabel(line)}`;
}

/** Rounded as in the backend, so that a sale never costs more at the checkout than in the cart. */
export function grossTotal({ qty, unitPrice }: Pick<CartLine, 'qty' | 'unitPrice'>): number {
  return pesos(roundCentavos(qty * pesosToCentavos(unitPrice)));
}

export function lineTotal(line: Pick<CartLine, 'qty' | 'unitPrice' | 'discountAmt'>): number {
  return Math.max(0, round2(grossTotal(line) - line.discountAmt));
}

export function cartSubtotal(lines: readonly CartLine[]): number {
  return round2(lines.reduce((sum, line) => sum + lineTotal(line), 0));
}

export function round2(amount: number): number {
  return Math.round(amount * 100) / 100;
}

/** How much a discount takes off an amount. An exemption first removes the VAT, then the percentage of the rest. */
export function computePreview(type: DiscountTypeRecord | null, amount: number, vatInclusive = true): number {
  if (!type || amount <= 0) return 0;
  const value = Number(type.value);
  if (type.requires_vat_exemption && vatInclusive) {
    const base = amount / VAT_INCLUSIVE;
    return round2((base * value) / 100 + (amount - base));
  }
  if (type.requires_vat_exemption || type.type === 'percentage') return round2((amount * value) / 100);
  return round2(Math.min(value, amount));
}

export function cartTotals(lines: readonly CartLine[], { type }: Pick<CartDiscount, 'type'>) {
  const subtotal = cartSubtotal(lines);
  const discount = type?.requires_vat_exemption
    ? lines.reduce((sum, line) => sum + computePreview(type, lineTotal(line), line.isVatInclusive), 0)
    : computePreview(type, subtotal);
  return { subtotal, discountAmount: round2(discount), total: Math.max(0, round2(subtotal - discount)) };
}

/** For walk-in customers, the default level is sent as none. */
export function tierLevelId(tier: PriceTier | null, hasCustomer: boolean): string | null {
  return tier && (hasCustomer || !tier.is_default) ? tier.price_level_id : null;
}

export function walkInNameForSale(name: string): string | null {
  return name.trim().slice(0, LONGEST_NAME) || null;
}

export function unionBatches(...lists: readonly (readonly CatalogLot[])[]): CatalogLot[] {
  const lots = new Map<string, CatalogLot>();
  for (const lot of lists.flat()) if (!lots.has(lot.id)) lots.set(lot.id, lot);
  return [...lots.values()];
}

/** If there is only one lot, it is chosen automatically. */
export function soleBatch(lots: readonly CatalogLot[] | undefined): CatalogLot | null {
  return lots?.length === 1 ? (lots[0] ?? null) : null;
}

export function discountName({ name, code }: DiscountTypeRecord): string {
  return name || (code ?? '');
}

/** The lot that a line sells from, or an empty text. */
export function lotLabel({ lotNumber, expiryDate }: Pick<CartLine, 'lotNumber' | 'expiryDate'>): string {
  return [lotNumber, expiryDate && `Exp ${fmt.dateShort(expiryDate)}`].filter(Boolean).join(' · ');
}

/** What the line's quantity counts, or an empty text. */
export function unitLabel({
  sellUom,
  packUnit,
  baseUnit,
}: Pick<CartLine, 'sellUom' | 'packUnit' | 'baseUnit'>): string {
  return sellUom === 'pack' ? packUnit || 'pack' : (baseUnit ?? '');
}
