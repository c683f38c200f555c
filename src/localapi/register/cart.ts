import { numberFrom } from '@/localapi/core/numberFrom';
import { bool, trimmed } from '@/localapi/core/params';
import { invalid } from '@/localapi/core/replies';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { type Centavos, cents } from '@/rules/money';
import { roundQty } from '@/rules/roundQty';
import { text } from '@/rules/wire';

/** A discount type, with the number of the card that allows it. */
interface ChosenDiscount {
  discountTypeId: string | null;
  discountIdNumber: string | null;
}

/** What the register requests, and what its screen showed. Amounts are in centavos, and NaN if they aren't numbers. */
export interface Cart extends ChosenDiscount {
  customerId: string | null;
  items: CartItem[];
}

export interface CartItem extends ChosenDiscount {
  productId: string;
  /** In packs or base units. */
  quantity: number;
  isPack: boolean;
  priceLevelId: string | null;
  /** The cashier has entered this price, so it applies. */
  hasOwnPrice: boolean;
  shownPrice: Centavos;
  /** If there is no discount type, the cashier has entered the amount, so it applies. */
  shownDiscount: Centavos;
  /** Sent back to the register, and not used for anything else. */
  variantId: string | null;
  /** The lot that was chosen for the line. */
  lotId: string | null;
}

export function readCart(body: JsonObject): Cart {
  const items: unknown[] = Array.isArray(body.items) ? body.items : [];
  if (items.length === 0) invalid('items', 'At least one item is required.');
  return {
    customerId: trimmed(body.customer_id),
    ...readDiscount(body),
    items: items.map((item) => readItem(isObject(item) ? item : {})),
  };
}

function readItem(item: JsonObject): CartItem {
  return {
    productId: text(item.product_id).trim(),
    quantity: roundQty(numberFrom(item.quantity) ?? 0),
    isPack: item.sell_uom === 'pack',
    priceLevelId: trimmed(item.price_level_id),
    hasOwnPrice: bool(item.price_override),
    shownPrice: cents(item.unit_price),
    shownDiscount: cents(item.discount_amount),
    ...readDiscount(item),
    variantId: trimmed(item.variant_id),
    lotId: trimmed(item.product_batch_id),
  };
}

function readDiscount(body: JsonObject): ChosenDiscount {
  return { discountTypeId: trimmed(body.discount_type_id), discountIdNumber: trimmed(body.discount_id_number) };
}
