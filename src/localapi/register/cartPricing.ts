import type { AppDbTx } from '@/devicedb/AppDb';
import { listAllDiscountTypes, type SaleDiscount } from '@/localapi/catalogue/discountTypes';
import { getCustomerPriceLevelId } from '@/localapi/catalogue/priceLevels';
import { loadSellPricing, type LevelPrices } from '@/localapi/catalogue/sellPricing';
import { numberFrom } from '@/localapi/core/numberFrom';
import { bool, str } from '@/localapi/core/params';
import { fail, invalid } from '@/localapi/core/replies';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { cents } from '@/rules/money';
import {
  computeSale,
  type DiscountRule,
  type SaleComputation,
  type SaleLine,
  type TaxClass,
} from '@/rules/saleCalculator';
import { BASE_UNIT, packPrice, type SellUnit } from '@/rules/sellUnit';

export interface PricedLine extends SaleLine {
  productId: string;
  productName: string;
  /** The name of the product's base unit. */
  unit: string;
  isTrackable: boolean;
  /** Without an id when the cashier took an amount off by hand. */
  lineDiscount: (DiscountRule & { id: string | null }) | null;
  lineDiscountIdNumber: string | null;
  packSize: number;
  /** The pack's name, or null for the base unit. */
  sellUom: string | null;
  priceLevelId: string | null;
}

export interface PricedCart {
  /** The request's lines, in the order of the priced ones. */
  items: JsonObject[];
  computed: SaleComputation<PricedLine>;
  txnDiscount: SaleDiscount | null;
  txnDiscountIdNumber: string | null;
}

interface ProductRow {
  id: string;
  name: string;
  tax_class: TaxClass;
  vat_rate: number;
  selling_price: number;
  base_unit: string;
  is_trackable: number;
  purchase_pack_size: number | null;
  purchase_pack_unit: string | null;
}

/** Prices a cart from the catalogue, whatever the register's screen says. */
export async function priceCart(db: AppDbTx, cart: JsonObject, canOverridePrice: boolean): Promise<PricedCart> {
  const items = Array.isArray(cart.items) ? cart.items.map((item: unknown) => (isObject(item) ? item : {})) : [];
  if (items.length === 0) invalid('items', 'At least one item is required.');
  const productIds = [...new Set(items.map((item) => str(item.product_id) ?? ''))];
  const customerId = str(cart.customer_id);
  const [customerLevelId, pricing, discountTypes, products] = await Promise.all([
    customerId === null ? null : getCustomerPriceLevelId(db, customerId),
    loadSellPricing(db, productIds),
    listAllDiscountTypes(db),
    loadProducts(db, productIds),
  ]);
  if (customerLevelId === undefined) invalid('customer_id', 'The selected customer is invalid.');
  const discounts = new Map(discountTypes.filter(({ isActive }) => isActive).map((type) => [type.id, type]));
  const txnDiscountId = str(cart.discount_type_id);
  const txnDiscount =
    txnDiscountId === null ? null : (discounts.get(txnDiscountId) ?? fail(422, 'Invalid discount type.'));
  const txnDiscountIdNumber = str(cart.discount_id_number);
  const cartLevelId = customerLevelId ?? pricing.defaultLevelId;

  const lines = items.map((item, index): PricedLine => {
    const productId = str(item.product_id) ?? '';
    const product =
      products.get(productId) ?? invalid(`items.${index}.product_id`, `Unknown product ${String(item.product_id)}.`);
    const quantity = numberFrom(item.quantity) ?? 0;
    if (quantity <= 0) invalid(`items.${index}.quantity`, 'The quantity must be greater than zero.');
    const unit =
      item.sell_uom === 'pack'
        ? (packUnit(pricing.uomsByProduct.get(productId) ?? [], product) ??
          invalid(`items.${index}.sell_uom`, `${product.name} has no pack unit.`))
        : BASE_UNIT;
    const priceLevelId = str(item.price_level_id) ?? cartLevelId;
    const levelPrices = pricing.levelPricesByProduct.get(productId);
    const listPrice = resolveUnitPrice(product.selling_price, levelPrices, priceLevelId, unit);
    const unitPrice = bool(item.price_override) ? manualPrice(item, canOverridePrice) : listPrice;
    return {
      productId,
      productName: product.name,
      unit: product.base_unit,
      taxClass: product.tax_class,
      vatRate: product.vat_rate,
      quantity,
      unitPrice,
      isTrackable: product.is_trackable === 1,
      ...readLineDiscount(item, index, discounts),
      packSize: unit.packSize,
      sellUom: unit.name,
      priceLevelId,
    };
  });
  if (txnDiscount) requireIdNumber(txnDiscount, txnDiscountIdNumber);
  const computed = computeSale(lines, txnDiscount);
  return { items, computed, txnDiscount, txnDiscountIdNumber };
}

/** Refuses a cart whose prices on the register's screen are more than a centavo off the list. */
export function assertListedPrices({ items, computed }: PricedCart): void {
  for (const [index, line] of computed.lines.entries()) {
    const item = items[index] ?? {};
    const priceDrifted = !bool(item.price_override) && differs(item.unit_price, line.input.unitPrice);
    const discountDrifted =
      str(item.discount_type_id) !== null && differs(item.discount_amount, line.lineDiscountAmount);
    if (priceDrifted || discountDrifted) {
      const message = 'Line prices do not match the server price list. Refresh the register and try again.';
      fail(422, message, undefined, 'PRICE_DRIFT');
    }
  }
}

function differs(shown: unknown, listed: number): boolean {
  return !(Math.abs(cents(shown) - listed) <= 1);
}

/** The pack in which a product is sold: the one it is bought in, else the smallest that is defined. */
export function packUnit(
  uoms: readonly SellUnit[],
  product: Pick<ProductRow, 'purchase_pack_size' | 'purchase_pack_unit'>,
): SellUnit | null {
  const packSize = product.purchase_pack_size ?? 0;
  const defined = (packSize > 1 && uoms.find((uom) => uom.packSize === packSize)) || uoms[0];
  if (defined) return defined;
  if (packSize <= 1) return null;
  return { uomId: null, name: product.purchase_pack_unit?.trim() || 'pack', packSize, explicitPrice: null };
}

/** A level without a price of its own, or with a price of 0, sells at the selling price. */
function resolveUnitPrice(
  sellingPrice: number,
  levelPrices: LevelPrices | undefined,
  levelId: string | null,
  unit: SellUnit,
): number {
  const levelPrice = levelId === null ? undefined : levelPrices?.get(levelId);
  return packPrice(levelPrice || sellingPrice, unit);
}

async function loadProducts(db: AppDbTx, ids: readonly string[]): Promise<Map<string, ProductRow>> {
  const rows = await db.all<ProductRow>(
    `SELECT id, name, tax_class, vat_rate, selling_price, base_unit, is_trackable, purchase_pack_size,
      purchase_pack_unit
    FROM products
    WHERE is_active = 1 AND id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(ids)],
  );
  return new Map(rows.map((row) => [row.id, row]));
}

function manualPrice(item: JsonObject, permitted: boolean): number {
  if (!permitted) {
    const message = 'Price override not permitted. You do not have permission to set a custom price.';
    fail(403, message, undefined, 'OVERRIDE_NOT_PERMITTED');
  }
  const price = cents(item.unit_price);
  if (!(price > 0)) fail(422, 'A custom price must be greater than zero.', undefined, 'OVERRIDE_INVALID_PRICE');
  return price;
}

function readLineDiscount(
  item: JsonObject,
  index: number,
  discounts: ReadonlyMap<string, SaleDiscount>,
): Pick<PricedLine, 'lineDiscount' | 'lineDiscountIdNumber'> {
  const typeId = str(item.discount_type_id);
  if (typeId !== null) {
    const lineDiscount =
      discounts.get(typeId) ?? invalid(`items.${index}.discount_type_id`, 'Unknown or inactive line discount type.');
    const lineDiscountIdNumber = str(item.discount_id_number);
    requireIdNumber(lineDiscount, lineDiscountIdNumber);
    return { lineDiscount, lineDiscountIdNumber };
  }
  const value = cents(item.discount_amount);
  const byHand = { id: null, type: 'fixed_amount', value, requiresVatExemption: false } as const;
  return { lineDiscount: value > 0 ? byHand : null, lineDiscountIdNumber: null };
}

function requireIdNumber(discount: SaleDiscount, idNumber: string | null): void {
  if (!discount.requiresId || idNumber !== null) return;
  fail(422, `An ID number is required for ${discount.name}.`, undefined, 'DISCOUNT_ID_REQUIRED');
}
