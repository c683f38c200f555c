import { requirePermission } from '@/localapi/core/guards';
import type { RouteContext, Router } from '@/localapi/core/Router';
import { pesos } from '@/rules/money';
import { PERMISSIONS } from '@/rules/permissions';
import { includesVat } from '@/rules/saleCalculator';

import { readCart } from './cart';
import { assertSellableLots, priceCart, type PricedCart } from './cartPricing';

export function registerQuote(router: Router): void {
  router.post('/pos/quote', quoteCart);
}

async function quoteCart(context: RouteContext) {
  requirePermission(context, PERMISSIONS.posSell);
  const cart = await priceCart(context.db, readCart(context.body), false);
  assertSellableLots(cart);
  return { data: quoteBody(cart) };
}

/** The priced cart as the register's checkout reads it. */
function quoteBody({ computed }: PricedCart) {
  return {
    items: computed.lines.map(({ input, gross, lineDiscountAmount, vatStripped }) => ({
      product_id: input.productId,
      variant_id: input.item.variantId,
      product_batch_id: input.item.lotId,
      quantity: input.quantity,
      sell_uom: input.item.isPack ? 'pack' : 'base',
      unit_price: pesos(input.unitPrice),
      price_level_id: input.priceLevelId,
      is_vat_inclusive: includesVat(input),
      tax_class: input.taxClass,
      vat_rate: input.vatRate,
      discount_type_id: input.lineDiscount?.id ?? null,
      discount_amount: pesos(lineDiscountAmount),
      line_total: pesos(gross - lineDiscountAmount),
      vat_stripped: vatStripped,
    })),
    subtotal: pesos(computed.subtotal),
    discount_amount: pesos(computed.transactionDiscountAmount),
    total_amount: pesos(computed.total),
    tax: {
      vatable_sales: pesos(computed.vatableSales),
      tax_amount: pesos(computed.taxAmount),
      vat_exempt_sales: pesos(computed.vatExemptSales),
      zero_rated_sales: pesos(computed.zeroRatedSales),
    },
  };
}
