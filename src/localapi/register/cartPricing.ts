/*
 * Works out what a requested cart costs from the stored price list, discounts, tax rates and lots.
 * The register's own figures only count where a custom price or a manual discount was entered.
 * priceCart loads and computes everything, and its result goes to the two assert functions, which
 * compare it with what the register showed and check the chosen lots. They are separate steps so
 * that a caller can leave one out, as checkout does with the lots of an offline sale. Every
 * refusal is thrown, and nothing here writes to the database.
 */
import type { AppDbTx } from '@/devicedb/AppDb';
import { chargesVat } from '@/devicedb/storeSettings';
import { listAllDiscountTypes, type SaleDiscount } from '@/localapi/catalogue/discountTypes';
import { packUnit } from '@/localapi/catalogue/packUnit';
import { getCustomerPriceLevelId } from '@/localapi/catalogue/priceLevels';
import { loadSellPricing, type LevelPrices } from '@/localapi/catalogue/sellPricing';
import { assertSafe } from '@/localapi/core/assertSafe';
import { fail, invalid } from '@/localapi/core/replies';
import { readLots, type Lot } from '@/localapi/stock/lots';
import { isExpired } from '@/rules/isExpired';
import type { Centavos } from '@/rules/money';
import {
  computeSale,
  type DiscountRule,
  type SaleComputation,
  type SaleLine,
  type TaxClass,
} from '@/rules/saleCalculator';
import { BASE_UNIT, packPrice, type SellUnit } from '@/rules/sellUnit';

import type { Cart, CartItem } from './cart';

/**
 * The calculator works with the SaleLine part. The other fields travel through it untouched, so
 * that later steps find them again as the input of each computed line.
 */
export interface PricedLine extends SaleLine {
  /** The line as it was requested. */
  item: CartItem;
  productId: string;
  productName: string;
  /** The name of the product's base unit. */
  unit: string;
  isTrackable: boolean;
  /** Has no id if the cashier entered an amount. */
  lineDiscount: (DiscountRule & { id: string | null }) | null;
  lineDiscountIdNumber: string | null;
  packSize: number;
  /** The pack's name, or null for the base unit. */
  sellUom: string | null;
  priceLevelId: string | null;
  /** The lot that was chosen for it. */
  lot: Lot | null;
}

export interface PricedCart {
  customerId: string | null;
  computed: SaleComputation<PricedLine>;
  txnDiscount: SaleDiscount | null;
  txnDiscountIdNumber: string | null;
}

interface ProductRow {
  id: string;
  name: string;
  tax_class: TaxClass;
  vat_rate: number;
  selling_price: Centavos;
  base_unit: string;
  is_trackable: number;
  purchase_pack_size: number | null;
  purchase_pack_unit: string | null;
}

/** Prices a cart from the catalogue, whatever the register's screen shows. */
export async function priceCart(db: AppDbTx, cart: Cart, canOverridePrice: boolean): Promise<PricedCart> {
  const { customerId, discountTypeId, discountIdNumber, items } = cart;
  const productIds = [...new Set(items.map(({ productId }) => productId))];
  // The customer's level has three outcomes: an id, null for no customer or no level, and
  // undefined, which is refused below.
  const [customerLevelId, pricing, discountTypes, products, holdsVat, lots] = await Promise.all([
    customerId === null ? null : getCustomerPriceLevelId(db, customerId),
    loadSellPricing(db, productIds),
    listAllDiscountTypes(db),
    loadProducts(db, productIds),
    chargesVat(db),
    readLots(
      db,
      items.map(({ lotId }) => lotId),
    ),
  ]);
  if (customerLevelId === undefined) invalid('customer_id', 'The selected customer is invalid.');
  // Inactive types are dropped here, so the sale's discount and the line discounts refuse them
  // just like unknown ones.
  const discounts = new Map(discountTypes.filter(({ isActive }) => isActive).map((type) => [type.id, type]));
  const txnDiscount =
    discountTypeId === null ? null : (discounts.get(discountTypeId) ?? fail(422, 'Invalid discount type.'));
  const cartLevelId = customerLevelId ?? pricing.defaultLevelId;

  // This sum exists only for the overflow check; the sale's real totals come from computeSale.
  let total = 0;
  const lines = items.map((item, index): PricedLine => {
    const { productId, quantity } = item;
    const field = (name: string) => `items.${index}.${name}`;
    const product = products.get(productId) ?? invalid(field('product_id'), `Unknown product ${productId}.`);
    if (quantity <= 0) invalid(field('quantity'), 'The quantity must be greater than zero.');
    const unit = item.isPack
      ? (packUnit(pricing.uomsByProduct.get(productId) ?? [], product) ??
        invalid(field('sell_uom'), `${product.name} has no pack unit.`))
      : BASE_UNIT;
    // The line's own level goes first, then the customer's, then the default one.
    const priceLevelId = item.priceLevelId ?? cartLevelId;
    // A lot that belongs to another product is replaced by null in the priced line, not refused.
    const lot = lots.get(item.lotId ?? '');
    const levelPrices = pricing.levelPricesByProduct.get(productId);
    const listPrice = resolveUnitPrice(product.selling_price, levelPrices, priceLevelId, unit);
    // A custom price is taken as the price of the unit being sold, so it isn't multiplied by the
    // pack size.
    const unitPrice = item.hasOwnPrice ? ownPrice(item, canOverridePrice) : listPrice;
    assertSafe(field('unit_price'), unitPrice);
    total += quantity * unitPrice;
    // Both the stock quantity in base units and the running total must stay exact integers. At
    // 12,000 centavos each, 4,801,234,567,890 pieces come to about 5.8e16, beyond the largest safe
    // integer of about 9.0e15.
    assertSafe(field('quantity'), quantity * unit.packSize, total);
    return {
      item,
      productId,
      productName: product.name,
      unit: product.base_unit,
      taxClass: product.tax_class,
      vatRate: holdsVat ? product.vat_rate : 0,
      quantity,
      unitPrice,
      isTrackable: product.is_trackable === 1,
      lineDiscount: resolveLineDiscount(item, discounts, field('discount_type_id')),
      lineDiscountIdNumber: item.discountTypeId === null ? null : item.discountIdNumber,
      packSize: unit.packSize,
      sellUom: unit.name,
      priceLevelId,
      lot: lot?.productId === productId ? lot : null,
    };
  });
  // Comes after the lines, so a faulty line is reported before a missing ID number for the whole
  // sale.
  if (txnDiscount) requireIdNumber(txnDiscount, discountIdNumber);
  return { customerId, computed: computeSale(lines, txnDiscount), txnDiscount, txnDiscountIdNumber: discountIdNumber };
}

/** Refuses a cart if the prices on the register's screen differ from the list by more than a centavo. */
export function assertListedPrices({ computed }: PricedCart): void {
  for (const { input, lineDiscountAmount } of computed.lines) {
    const { hasOwnPrice, shownPrice, discountTypeId, shownDiscount } = input.item;
    // A custom price came from the register itself, so there is no list price to compare it with.
    // The same goes for a manual discount below, which has no type.
    const priceDrifted = !hasOwnPrice && differs(shownPrice, input.unitPrice);
    const discountDrifted = discountTypeId !== null && differs(shownDiscount, lineDiscountAmount);
    if (priceDrifted || discountDrifted) {
      const message = 'Line prices do not match the server price list. Refresh the register and try again.';
      fail(422, message, undefined, 'PRICE_DRIFT');
    }
  }
}

/** Refuses goods whose lot expired or was recalled while they lay in the cart. */
export function assertSellableLots({ computed }: PricedCart): void {
  for (const [index, { input }] of computed.lines.entries()) {
    const { lot, productName } = input;
    // Lines without a lot pass. A lot that is both recalled and expired is reported as recalled.
    if (lot === null || (lot.isActive && !isExpired(lot.expiryDate))) continue;
    const reason = lot.isActive ? 'has expired' : 'was recalled';
    const message = `Lot ${lot.lotNo} of ${productName} ${reason}. Choose another lot in the cart.`;
    invalid(`items.${index}.product_batch_id`, message);
  }
}

function differs(shown: number, listed: number): boolean {
  // Negating the comparison makes NaN count as a difference. Against a list price of 12,000, a
  // shown 12,001 passes and 12,002 is refused.
  return !(Math.abs(shown - listed) <= 1);
}

/** A level without a price, or with a price of 0, sells at the selling price. */
function resolveUnitPrice(
  sellingPrice: number,
  levelPrices: LevelPrices | undefined,
  levelId: string | null,
  unit: SellUnit,
): number {
  const levelPrice = levelId === null ? undefined : levelPrices?.get(levelId);
  // The fallback is settled per base unit, and only then converted: a price of 1,000 in a pack of
  // 12 gives 12,000.
  return packPrice(levelPrice || sellingPrice, unit);
}

async function loadProducts(db: AppDbTx, ids: readonly string[]): Promise<Map<string, ProductRow>> {
  // The ids are bound as one JSON array, so the statement stays the same for any number of
  // products. Inactive products are missing from the result and are refused as unknown.
  const rows = await db.all<ProductRow>(
    `SELECT id, name, tax_class, vat_rate, selling_price, base_unit, is_trackable, purchase_pack_size,
      purchase_pack_unit
    FROM products
    WHERE is_active = 1 AND id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(ids)],
  );
  return new Map(rows.map((row) => [row.id, row]));
}

/**
 * Checks the permission before the amount, so staff without it get the 403 whatever they entered.
 */
function ownPrice({ shownPrice }: CartItem, permitted: boolean): number {
  if (!permitted) {
    const message = 'Price override not permitted. You do not have permission to set a custom price.';
    fail(403, message, undefined, 'OVERRIDE_NOT_PERMITTED');
  }
  if (!(shownPrice > 0)) fail(422, 'A custom price must be greater than zero.', undefined, 'OVERRIDE_INVALID_PRICE');
  return shownPrice;
}

/**
 * A chosen type wins, and the shown amount is then only used for the drift check. Without a type,
 * a positive shown amount becomes a fixed discount with no id.
 */
function resolveLineDiscount(
  { discountTypeId, discountIdNumber, shownDiscount }: CartItem,
  discounts: ReadonlyMap<string, SaleDiscount>,
  field: string,
): PricedLine['lineDiscount'] {
  if (discountTypeId !== null) {
    const discount = discounts.get(discountTypeId) ?? invalid(field, 'Unknown or inactive line discount type.');
    requireIdNumber(discount, discountIdNumber);
    return discount;
  }
  return shownDiscount > 0
    ? { id: null, type: 'fixed_amount', value: shownDiscount, requiresVatExemption: false }
    : null;
}

function requireIdNumber(discount: SaleDiscount, idNumber: string | null): void {
  if (!discount.requiresId || idNumber !== null) return;
  fail(422, `An ID number is required for ${discount.name}.`, undefined, 'DISCOUNT_ID_REQUIRED');
}
