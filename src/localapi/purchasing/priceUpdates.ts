import { numberFrom } from '@/localapi/core/numberFrom';
import { trimmed } from '@/localapi/core/params';
import { isObject } from '@/rules/jsonObject';
import type { Centavos, Pesos } from '@/rules/money';
import type { PriceUpdate } from '@/rules/records/GoodsReceiptRecord';

/** Requests send them in pesos, stored lines have centavos: `convert` translates from one to the other. */
export function readPriceUpdate<Money extends Centavos | Pesos>(
  value: unknown,
  convert: (amount: number) => Money,
): PriceUpdate<Money> | null {
  if (!isObject(value)) return null;
  const levels: unknown[] = Array.isArray(value.price_levels) ? value.price_levels : [];
  const sellingPrice = numberFrom(value.selling_price);
  return {
    selling_price: sellingPrice === null ? null : convert(sellingPrice),
    price_levels: levels.flatMap((entry) => {
      const level = isObject(entry) ? entry : {};
      const id = trimmed(level.price_level_id);
      const price = numberFrom(level.price);
      return id === null || price === null ? [] : [{ price_level_id: id, price: convert(price) }];
    }),
  };
}
