import type { PosSaleRequest } from '@/client/register/sales';
import type { PosQuote, PosQuoteItem } from '@/rules/records/PosQuote';
import type { CartCustomer, CartDiscount, CartLine } from '@/screens/pos/cart/CartLine';
import { walkInNameForSale } from '@/screens/pos/cart/cartMath';

import type { Tender } from './tenders';

/** What the backend needs to price the cart. */
export function quoteRequest(lines: readonly CartLine[], discount: CartDiscount, customer: CartCustomer | null = null) {
  return {
    customer_id: customer?.id ?? null,
    discount_type_id: discount.type?.id ?? null,
    discount_id_number: discount.idNumber,
    items: lines.map((line) => ({
      product_id: line.productId,
      variant_id: line.variantId,
      product_batch_id: line.batchId,
      quantity: line.qty,
      sell_uom: line.sellUom,
      price_level_id: line.priceLevelId,
      discount_type_id: line.discountType?.id ?? null,
      discount_id_number: line.discountIdNumber,
    })),
  };
}

/** What a checkout needs from a priced cart. */
export interface CartPrices extends Pick<PosQuote, 'subtotal' | 'discount_amount' | 'total_amount'> {
  /** In the order of the cart's lines. */
  items: Omit<PosQuoteItem, 'tax_class' | 'vat_rate' | 'vat_stripped' | 'line_total'>[];
}

interface Sale {
  sessionId: string;
  snapshotId: string | null;
  quote: CartPrices;
  lines: readonly CartLine[];
  discount: CartDiscount;
  walkInName: string;
  tenders: readonly Tender[];
}

/** The sale exactly as it was quoted, so that the customer is charged what the screen showed. */
export function saleRequest({
  sessionId,
  snapshotId,
  quote,
  lines,
  discount,
  walkInName,
  tenders,
}: Sale): PosSaleRequest {
  return {
    session_id: sessionId,
    price_snapshot_id: snapshotId,
    customer_name: walkInNameForSale(walkInName),
    discount_type_id: discount.type?.id ?? null,
    discount_id_number: discount.idNumber,
    discount_approved_by: discount.approvedBy,
    items: quote.items.map((item, index) => ({
      product_id: item.product_id,
      variant_id: item.variant_id,
      product_batch_id: item.product_batch_id,
      quantity: item.quantity,
      sell_uom: item.sell_uom,
      unit_price: item.unit_price,
      price_level_id: item.price_level_id,
      discount_amount: item.discount_amount,
      discount_type_id: item.discount_type_id,
      discount_id_number: lines[index]?.discountIdNumber ?? null,
      is_vat_inclusive: item.is_vat_inclusive,
    })),
    payments: tenders
      .filter(({ amount }) => amount > 0)
      .map(({ methodId, amount, reference }) => ({
        payment_method_id: methodId,
        amount,
        reference_no: reference.trim() || null,
      })),
  };
}
