import type { OrderLineInput } from '@/client/orders/newOrder';
import { fmt } from '@/rules/fmt';
import { inUnits } from '@/rules/inUnits';
import { isExpired } from '@/rules/isExpired';
import { cents, pesos, type Pesos } from '@/rules/money';
import { overLimitBy } from '@/rules/overLimitBy';
import { pickTier } from '@/rules/pickTier';
import { readNumber } from '@/rules/readNumber';
import type { CatalogLot, CatalogVariant, PosCatalogProduct, PriceTier } from '@/rules/records/PosCatalogProduct';
import { computeSale, type ComputedLine, type SaleComputation, type SaleLine } from '@/rules/saleCalculator';
import { packPrice, unitCeiling } from '@/rules/sellUnit';

/** A line while it is entered. What is typed stays a text until the order is sent. */
export interface OrderEntryLine {
  uid: string;
  /** As it was when the line was made. */
  product: PosCatalogProduct;
  variant: CatalogVariant | null;
  batch: CatalogLot | null;
  /** In the selling unit. */
  qty: string;
  uom: 'base' | 'pack';
  /** Null for the price of the level. */
  price: string | null;
  discT: 'pct' | 'amt';
  discV: string;
}

/** Whose prices hold: the customer's own level, else the one that the shop gives its orders. */
export interface OrderLevels {
  customer: string | null;
  order: string | null;
}

/** Money is in pesos. */
export interface LinePrice {
  tier: PriceTier | null;
  /** Of one selling unit at the level. */
  levelPrice: Pesos;
  isManual: boolean;
  /** What it sells at; null for a typed price that can't be read. */
  unitPrice: Pesos | null;
}

const UNREAD = {
  qty: 'The quantity isn’t a number.',
  price: 'The unit price isn’t an amount.',
  discount: 'The discount isn’t a number.',
};

/** Null for a product that comes in no packs. */
export function packSize({ purchase_pack_size: size }: PosCatalogProduct): number | null {
  return size !== null && size > 1 ? size : null;
}

export function needsBatch({ product, variant }: Pick<OrderEntryLine, 'product' | 'variant'>): boolean {
  return variant ? variant.has_batches && !variant.pool_batch_id : product.click_type === 'batch';
}

/** Beside a larger stock without a lot, a line names none by itself, but one can be chosen. */
export function offersLots(line: Pick<OrderEntryLine, 'product' | 'variant'>, today: string): boolean {
  return needsBatch(line) || (!line.variant && line.product.track_batches && batchesFor(line, today).length > 0);
}

/** What can be sold today, the lot that expires first before the others. */
export function batchesFor(
  { product, variant }: Pick<OrderEntryLine, 'product' | 'variant'>,
  today: string,
): CatalogLot[] {
  return (variant ?? product).batches
    .filter((lot) => lot.remaining_quantity > 0 && lastDay(lot) >= today)
    .sort((a, b) => lastDay(a).localeCompare(lastDay(b)));
}

/** A lot without an expiry comes after all others. */
function lastDay({ expiry_date: expiry }: CatalogLot): string {
  return expiry?.slice(0, 10) ?? '9999';
}

export function newLine(product: PosCatalogProduct, uid: string, today: string): OrderEntryLine {
  const line = { uid, product, variant: null, batch: null, ...ONE, discT: 'pct', discV: '' } as const;
  return product.has_variants ? line : { ...line, batch: firstBatch(line, today) };
}

/** What a line begins with, and again after its variant or unit has changed. */
export const ONE = { qty: '1', uom: 'base', price: null } as const;

export function withVariant(line: OrderEntryLine, variant: CatalogVariant, today: string): OrderEntryLine {
  const chosen = { ...line, ...ONE, variant };
  return { ...chosen, batch: firstBatch(chosen, today) };
}

export function withOtherUnit(line: OrderEntryLine): OrderEntryLine {
  return { ...line, ...ONE, uom: line.uom === 'pack' ? 'base' : 'pack' };
}

/** The quantity stays as far as the lot can hold it. */
export function withBatch(line: OrderEntryLine, batch: CatalogLot): OrderEntryLine {
  const moved = { ...line, batch };
  const most = Math.max(1, maxQty(moved));
  return (quantityOf(line) ?? 0) > most ? { ...moved, qty: String(most) } : moved;
}

function firstBatch(line: Pick<OrderEntryLine, 'product' | 'variant'>, today: string): CatalogLot | null {
  return needsBatch(line) ? (batchesFor(line, today)[0] ?? null) : null;
}

/** Null for what can't be read. */
export function quantityOf({ qty }: Pick<OrderEntryLine, 'qty'>): number | null {
  return readable(readNumber(qty, 0));
}

/** In base units. A lot still counts what other drafts hold; the product's stock doesn't. Services never run out. */
export function lineStock({ product, variant, batch }: OrderEntryLine): number {
  if (product.is_trackable === false) return Infinity;
  const stock = variant?.available_stock ?? product.total_stock;
  return batch ? Math.min(batch.remaining_quantity, stock) : stock;
}

/** In the selling unit. */
export function maxQty(line: OrderEntryLine): number {
  const stock = lineStock(line);
  return line.uom === 'pack' && stock !== Infinity ? unitCeiling(stock, packSize(line.product) ?? 1) : stock;
}

export function linePrice({ product, variant, uom, price }: OrderEntryLine, levels: OrderLevels): LinePrice {
  const sold = variant ?? product;
  const tier = pickTier(sold.price_tiers, levels.customer, levels.order);
  const size = uom === 'pack' ? (packSize(product) ?? 1) : 1;
  const levelPrice = pesos(packPrice(cents(tier?.price ?? sold.price), { packSize: size }));
  const typed = readNumber(price ?? '', levelPrice);
  const isManual = typed === 'unreadable' || cents(typed) !== cents(levelPrice);
  const typedPrice = typed === 'unreadable' ? null : pesos(cents(typed));
  return { tier, levelPrice, isManual, unitPrice: isManual ? typedPrice : levelPrice };
}

/** What the lines come to, as the backend will count it. A line that can't be read is left out until it is mended. */
export function computeOrder(lines: readonly OrderEntryLine[], levels: OrderLevels): SaleComputation {
  return computeSale(lines.flatMap((line) => saleLine(line, levels) ?? []));
}

/** Null while something of the line can't be read. */
export function computeLine(line: OrderEntryLine, levels: OrderLevels): ComputedLine | null {
  return computeOrder([line], levels).lines[0] ?? null;
}

function saleLine(line: OrderEntryLine, levels: OrderLevels): SaleLine | null {
  const quantity = quantityOf(line);
  const { unitPrice } = linePrice(line, levels);
  const discount = readable(readNumber(line.discV, 0));
  if (quantity === null || unitPrice === null || discount === null) return null;
  return {
    // An order's discounts leave the VAT in.
    taxClass: 'vatable',
    vatRate: 0,
    quantity,
    unitPrice: cents(unitPrice),
    lineDiscount: {
      ...(line.discT === 'pct'
        ? { type: 'percentage', value: Math.min(discount, 100) }
        : { type: 'fixed_amount', value: cents(discount) }),
      requiresVatExemption: false,
    },
  };
}

/** What keeps a line from being sold; none for a sound one. */
export function lineProblems(line: OrderEntryLine, today?: string): string[] {
  const discount = readNumber(line.discV, 0);
  return [
    goodsProblem(line, today),
    readNumber(line.price ?? '', 0) === 'unreadable' && UNREAD.price,
    discount === 'unreadable' && UNREAD.discount,
    isTooMuchOff(line) && 'Discount max 100%.',
  ].filter((problem) => typeof problem === 'string');
}

export function isTooMuchOff({ discT, discV }: Pick<OrderEntryLine, 'discT' | 'discV'>): boolean {
  const discount = readNumber(discV, 0);
  return discT === 'pct' && discount !== 'unreadable' && discount > 100;
}

function goodsProblem(line: OrderEntryLine, today?: string): string | null {
  const { product, variant, batch } = line;
  if (product.has_variants && !variant) return `Pick a variant for ${product.name}.`;
  if (needsBatch(line) && !batch) return `${product.name} has no sellable lot.`;
  if (batch && isExpired(batch.expiry_date, today)) return `Lot ${batch.lot_number ?? ''} has expired.`;
  return quantityProblem(line);
}

/** What is wrong with the quantity alone. */
export function quantityProblem(line: OrderEntryLine): string | null {
  const quantity = quantityOf(line);
  if (quantity === null) return UNREAD.qty;
  if (quantity <= 0) return 'Quantity must be above zero.';
  const most = maxQty(line);
  if (quantity <= most) return null;
  return `Only ${inUnits(most, unitOf(line), fmt.exactQty)} ${line.batch ? 'in this lot' : 'in stock'} - ${quantity} needed.`;
}

/** What the quantity counts. */
export function unitOf({ product, uom }: Pick<OrderEntryLine, 'product' | 'uom'>): string {
  return uom === 'pack' ? (product.purchase_pack_unit ?? 'pack') : (product.base_unit ?? 'unit');
}

/** What the price is for: "pc", or "box of 24". */
export function pricedUnit(line: Pick<OrderEntryLine, 'product' | 'uom'>): string {
  return line.uom === 'pack' ? `${unitOf(line)} of ${packSize(line.product)}` : unitOf(line);
}

export function lineName({ product, variant }: Pick<OrderEntryLine, 'product' | 'variant'>): string {
  return variant ? `${product.name} — ${variant.name}` : product.name;
}

/** Of a sound line. */
export function lineInput(line: OrderEntryLine, levels: OrderLevels): OrderLineInput {
  const { product, variant, batch, uom, discT, discV } = line;
  const { tier, isManual, unitPrice } = linePrice(line, levels);
  const discountAmount = pesos(computeLine(line, levels)?.lineDiscountAmount);
  return {
    productId: product.id,
    variantId: variant?.id ?? null,
    productBatchId: batch?.id ?? (variant ?? product).pool_batch_id,
    quantity: quantityOf(line) ?? 0,
    sellUom: uom,
    unitPrice: unitPrice ?? 0,
    priceLevelId: isManual ? null : (tier?.price_level_id ?? null),
    discount: { type: discT, value: discT === 'pct' ? (readable(readNumber(discV, 0)) ?? 0) : discountAmount },
    discountAmount,
  };
}

/** How an order fits into its customer's credit. */
export interface CreditPreview {
  left: Pesos;
  /** Below zero where the order is over the limit. */
  after: Pesos;
  over: boolean;
  /** Shares of the limit, in percent. */
  pctBal: number;
  pctOrder: number;
  tone: 'danger' | 'warning' | 'ok';
}

/** Null for a customer without a limit. */
export function creditPreview(limit: number | null, balance: number, total: number): CreditPreview | null {
  if (limit === null || limit <= 0) return null;
  const left = Math.max(0, pesos(cents(limit) - cents(balance)));
  const after = pesos(cents(limit) - cents(balance) - cents(total));
  const over = overLimitBy(cents(limit), cents(balance) + cents(total)) > 0;
  const pctBal = clamp((balance / limit) * 100, 100);
  const pctOrder = clamp((total / limit) * 100, 100 - pctBal);
  const nearly = after < limit / 10 ? 'warning' : 'ok';
  return { left, after, over, pctBal, pctOrder, tone: over ? 'danger' : nearly };
}

function clamp(value: number, most: number): number {
  return Math.min(most, Math.max(0, value));
}

function readable(typed: number | 'unreadable'): number | null {
  return typed === 'unreadable' ? null : typed;
}
