import { expect, test } from 'vitest';

import { pesos } from '@/rules/money';
import { computeSale, type DiscountRule, type SaleLine } from '@/rules/saleCalculator';

import { readReceipt, txnCustomerName, txnDiscountCaption, txnDiscountIds, type ReceiptSale } from './readReceipt';

const senior: DiscountRule = { type: 'percentage', value: 20, requiresVatExemption: true };
const tenOff: DiscountRule = { type: 'fixed_amount', value: 1000, requiresVatExemption: false };

const line = (unitPrice: number, lineDiscount: DiscountRule | null = null, quantity = 1): SaleLine => ({
  taxClass: 'vatable',
  vatRate: 0.12,
  quantity,
  unitPrice,
  lineDiscount,
});

const percent = (value: number): DiscountRule => ({ type: 'percentage', value, requiresVatExemption: false });

/** As the backend answers a sale. */
function recorded(lines: SaleLine[], discount: DiscountRule | null): ReceiptSale {
  const sale = computeSale(lines, discount);
  return {
    items: sale.lines.map(({ input, discountAmount, lineDiscountAmount }) => ({
      quantity: input.quantity,
      unit_price: pesos(input.unitPrice),
      discount_amount: pesos(discountAmount),
      line_discount_amount: pesos(lineDiscountAmount),
      discount_type: input.lineDiscount ? { code: 'X' } : null,
    })),
    subtotal: pesos(sale.subtotal),
    discount_amount: pesos(sale.transactionDiscountAmount),
    total_amount: pesos(sale.total),
  };
}

test.each([
  ['no discount', [line(10_000), line(5_000)], null, [0, 0]],
  ['one on a line', [line(11_200, senior), line(5_000)], null, [3_200, 0]],
  ['one on the sale', [line(11_200), line(5_600)], senior, [0, 0]],
  ['both', [line(10_000, tenOff), line(5_000, null, 1.5)], tenOff, [1_000, 0]],
  ['both, of different sizes', [line(5_000, percent(30)), line(5_000, percent(5))], senior, [1_500, 250]],
  ['both, on lines alike', [line(10_000, tenOff), line(10_000, tenOff), line(10_000)], senior, [1_000, 1_000, 0]],
])('with %s, each discount is printed once and the receipt adds up', (_case, lines, discount, own) => {
  const sale = recorded(lines, discount);
  const receipt = readReceipt(sale);
  expect(receipt.lines.map((sold) => sold.discount)).toEqual(own);
  const older = { ...sale, items: sale.items?.map((item) => Object.assign({}, item, { line_discount_amount: null })) };
  expect(readReceipt(older)).toEqual(receipt);
  expect(receipt.gross - receipt.lineDiscounts).toBe(receipt.subtotal);
  expect(receipt.subtotal - receipt.discount).toBe(receipt.total);
});

test('if the lines’ own discounts aren’t stored, the last one takes what rounding leaves', () => {
  const typed = { quantity: 1, unit_price: 100, discount_amount: 9, discount_type: { code: 'X' } };
  const receipt = readReceipt({ items: [typed, typed, typed], subtotal: 290, discount_amount: 17 });
  expect(receipt.lines.map(({ discount }) => discount)).toEqual([333, 333, 334]);
});

test('a sale names its customer and each discount ID once', () => {
  const sale: ReceiptSale = {
    customer: { first_name: ' Ana', last_name: '' },
    customer_name: 'Ben',
    discount_type: { name: ' ', code: 'SC' },
    discount_id_number: 'osca-1 ',
    items: [{ discount_id_number: 'OSCA-1' }, { discount_id_number: 'PWD-2' }, {}],
  };
  expect(txnCustomerName(sale)).toBe('Ana');
  expect(txnCustomerName({ ...sale, customer: { first_name: '', last_name: ' ' } })).toBe('Ben');
  expect(txnDiscountIds(sale)).toEqual(['osca-1', 'PWD-2']);
  expect(txnDiscountCaption(sale)).toBe('Discount · SC · ID osca-1, PWD-2');
  expect(txnDiscountCaption({})).toBe('Discount');
});
