import type { DiscountTypeRecord } from '@/rules/records/DiscountTypeRecord';
import type { CatalogLot, CatalogVariant, PosCatalogProduct, PriceTier } from '@/rules/records/PosCatalogProduct';
import { fmt } from '@/rules/fmt';
import { isExpired } from '@/rules/isExpired';
import { grossOf, type Pesos, pesos, pesosToCentavos, VAT_RATE } from '@/rules/money';
import { computeDiscount, computeSale, type DiscountRule, type SaleLine } from '@/rules/saleCalculator';
import { packPrice, unitCeiling } from '@/rules/sellUnit';

import type { CartDiscount, CartLine } from './CartLine';

export const LONGEST_NAME = 150;

type Sold = Pick<CartLine, 'sellUom' | 'packSize'>;

export function uomMultiplier(sellUom: CartLine['sellUom'], packSize: number | null): number {
  return sellUom === 'pack' && packSize !== null && packSize > 0 ? packSize : 1;
}

/** The price of what the line sells, from that of a base unit. */
export function priceOfUnit(basePrice: Pesos, { sellUom, packSize }: Sold): Pesos {
  return pesos(packPrice(pesosToCentavos(basePrice), { packSize: uomMultiplier(sellUom, packSize) }));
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
  return ['Only', fmt.exactQty(lineMaxQty(line)), unitLabel(line), placeOf(line)].filter(Boolean).join(' ');
}

/** What keeps a line, and the cart with it, from being charged. */
export function lineProblem(line: CartLine, today?: string): string | null {
  if (isExpired(line.expiryDate, today)) return `Lot ${line.lotNumber ?? ''} has expired`;
  if (line.qty > 0) return null;
  return lineMaxQty(line) > 0 ? 'Enter a quantity' : `Not enough ${placeOf(line)} for 1 ${unitLabel(line)}`;
}

function placeOf({ lotNumber, batches }: CartLine): string {
  return lotNumber !== null && batches.length > 1 ? 'in this lot' : 'in stock';
}

export function grossTotal({ qty, unitPrice }: Pick<CartLine, 'qty' | 'unitPrice'>): number {
  return grossOf(qty, unitPrice);
}

export function lineTotal(line: Pick<CartLine, 'qty' | 'unitPrice' | 'discountAmt'>): number {
  return Math.max(0, round2(grossTotal(line) - line.discountAmt));
}

export function round2(amount: number): number {
  return Math.round(amount * 100) / 100;
}

/** How much a discount takes off an amount. */
export function computePreview(type: DiscountTypeRecord | null, amount: number, vatInclusive = true): number {
  if (!type || amount <= 0) return 0;
  return pesos(computeDiscount(discountRule(type), pesosToCentavos(amount), vatInclusive).discountAmount);
}

export function cartTotals(lines: readonly CartLine[], discount: Pick<CartDiscount, 'type'>) {
  const { subtotal, transactionDiscountAmount, total } = computeCart(lines, discount);
  return {
    subtotal: pesos(subtotal),
    discountAmount: pesos(transactionDiscountAmount),
    total: Math.max(0, pesos(total)),
  };
}

/** The cart at its own prices, added up as the backend does it: a sale never costs more at the checkout. */
export function computeCart(lines: readonly CartLine[], { type }: Pick<CartDiscount, 'type'>) {
  return computeSale(lines.map(saleLine), type && discountRule(type));
}

function saleLine(line: CartLine): SaleLine & { line: CartLine } {
  return {
    line,
    taxClass: line.isVatInclusive ? 'vatable' : 'vat_exempt',
    vatRate: line.isVatInclusive ? VAT_RATE : 0,
    quantity: line.qty,
    unitPrice: pesosToCentavos(line.unitPrice),
    lineDiscount: line.discountType && discountRule(line.discountType),
  };
}

function discountRule({ type, value, requires_vat_exemption: removesVat }: DiscountTypeRecord): DiscountRule {
  const isPercentage = removesVat || type === 'percentage';
  return {
    type,
    value: isPercentage ? Number(value) : pesosToCentavos(Number(value)),
    requiresVatExemption: removesVat,
  };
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
