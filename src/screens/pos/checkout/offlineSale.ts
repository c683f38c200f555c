import type { PosSaleRequest } from '@/client/register/sales';
import { pesos } from '@/rules/money';
import { computeCart, round2, unitLabel, walkInNameForSale } from '@/screens/pos/cart/cartMath';
import type { SoldCart } from '@/screens/pos/cart/useCartStore';

import { saleRequest, type CartPrices } from './saleRequest';
import type { SoldSale } from './SoldSale';

/** A cart that was paid in cash while the server could not be reached. */
export interface OfflineSale extends SoldCart {
  sessionId: string;
  /** When the shift began. */
  openedAt: string;
  snapshotId: string | null;
  cashMethod: { id: string; name: string };
  cashReceived: number;
}

/** The cart at its own prices. The server refuses any other total than its own. */
export function priceOffline({ lines, discount }: Pick<SoldCart, 'lines' | 'discount'>): CartPrices {
  const sale = computeCart(lines, discount);
  return {
    items: sale.lines.map(({ input: { line }, lineDiscountAmount }) => ({
      product_id: line.productId,
      variant_id: line.variantId,
      product_batch_id: line.batchId,
      quantity: line.qty,
      sell_uom: line.sellUom,
      unit_price: line.unitPrice,
      price_level_id: line.priceLevelId,
      is_vat_inclusive: line.isVatInclusive,
      discount_type_id: line.discountType?.id ?? null,
      discount_amount: pesos(lineDiscountAmount),
    })),
    subtotal: pesos(sale.subtotal),
    discount_amount: pesos(sale.transactionDiscountAmount),
    total_amount: pesos(sale.total),
  };
}

/** The sale as it is stored until the server can be reached, and its total. */
export function buildOfflinePayload(sale: OfflineSale, at: string): { payload: PosSaleRequest; total: number } {
  const quote = priceOffline(sale);
  const total = quote.total_amount;
  const amount = Math.max(sale.cashReceived, total);
  const tenders = [{ methodId: sale.cashMethod.id, amount, reference: '' }];
  const payload: PosSaleRequest = {
    ...saleRequest({ ...sale, quote, tenders }),
    offline: true,
    transacted_at: at,
  };
  return { payload, total };
}

/** What the customer of a queued sale sees. */
export function offlineReceiptView(reference: string, sale: OfflineSale, at: string): SoldSale {
  const { lines, discount, cashReceived, cashMethod } = sale;
  const { items, subtotal, discount_amount: discountAmount, total_amount: total } = priceOffline(sale);
  const change = round2(Math.max(0, cashReceived - total));
  return {
    id: reference,
    transaction_no: reference,
    transacted_at: at,
    customer_name: walkInNameForSale(sale.walkInName),
    subtotal,
    discount_amount: discountAmount,
    discount_type: discount.type,
    discount_id_number: discount.idNumber,
    total_amount: total,
    cash_tendered: cashReceived,
    change_given: change,
    status: 'completed',
    items: lines.map((line, index) => ({
      product_name: line.productName,
      variant_name: line.variantName,
      quantity: line.qty,
      unit: unitLabel(line),
      unit_price: line.unitPrice,
      discount_amount: items[index]?.discount_amount ?? 0,
      discount_type: line.discountType,
      discount_id_number: line.discountIdNumber,
      lot_number: line.lotNumber,
      expiry_date: line.expiryDate,
    })),
    payments: [{ amount: Math.max(cashReceived, total), payment_method: { name: cashMethod.name } }],
  };
}
