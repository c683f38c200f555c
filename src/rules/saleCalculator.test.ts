/*
 * Checks the sale calculator against figures worked out beforehand. Tables of cases run whole
 * carts through `computeSale` and single discounts through `computeDiscount`, and a last test
 * gives `computeTaxBreakdown` lines that already have their totals. Amounts are whole centavos and
 * compared exactly, so a rounding that shifts by one centavo fails a test.
 */
import { expect, test } from 'vitest';

import {
  computeDiscount,
  computeSale,
  computeTaxBreakdown,
  type DiscountRule,
  type SaleLine,
  type TaxClass,
} from './saleCalculator';

/**
 * The value is in percent, so 5 means 5 %, whereas a line's `vatRate` is a fraction such as 0.12.
 */
const percent = (value: number): DiscountRule => ({ type: 'percentage', value, requiresVatExemption: false });
/**
 * The value is in centavos. It can exceed the price: 9000 off a line of 700 takes only 700.
 */
const fixed = (value: number): DiscountRule => ({ type: 'fixed_amount', value, requiresVatExemption: false });
/**
 * VAT comes off first, then the 20 %: 11,200 / 1.12 = 10,000, less 2,000, leaves 8,000. The
 * discount is thus 3,200, of which 1,200 is VAT.
 */
const senior: DiscountRule = { type: 'percentage', value: 20, requiresVatExemption: true };

/**
 * The quantity may be a fraction: 2.5 at 1,235 is 3,087.5, which the first case expects as a gross
 * of 3,088.
 */
function line(taxClass: TaxClass, quantity: number, unitPrice: number, lineDiscount?: DiscountRule): SaleLine {
  return { taxClass, vatRate: taxClass === 'vatable' ? 0.12 : 0, quantity, unitPrice, lineDiscount };
}

/** Per line: gross, own discount, share of the sale's discount, total. Then subtotal, discount, total and tax. */
test.each<[string, SaleLine[], DiscountRule | null, number[][], number[], number[]]>([
  [
    'a percentage over three lines',
    [line('vatable', 3, 1999), line('vat_exempt', 1, 5000, fixed(500)), line('vatable', 2.5, 1235, percent(10))],
    percent(5),
    [
      [5997, 0, 300, 5697],
      [5000, 500, 225, 4275],
      [3088, 309, 139, 2640],
    ],
    [13_276, 664, 12_612],
    [7444, 893, 4275, 0],
  ],
  [
    'a senior citizen buying everything',
    [line('vatable', 1, 11_200), line('vat_exempt', 1, 5000)],
    senior,
    [
      [11_200, 0, 3200, 8000],
      [5000, 0, 1000, 4000],
    ],
    [16_200, 4200, 12_000],
    [0, 0, 14_000, 0],
  ],
  [
    'a senior citizen buying one line',
    [line('vatable', 1, 11_200, senior)],
    null,
    [[11_200, 3200, 0, 8000]],
    [8000, 0, 8000],
    [0, 0, 10_000, 0],
  ],
  [
    'a fixed amount above the price',
    [line('zero_rated', 1, 300), line('vatable', 1, 700, fixed(9000))],
    fixed(100_000),
    [
      [300, 0, 300, 0],
      [700, 700, 0, 0],
    ],
    [300, 300, 0],
    [0, 0, 0, 0],
  ],
  [
    'a percentage over three lines and something free',
    [line('vatable', 1, 1004), line('vatable', 1, 1004), line('vatable', 1, 1004), line('vatable', 1, 0)],
    percent(10),
    [
      [1004, 0, 100, 904],
      [1004, 0, 100, 904],
      [1004, 0, 101, 903],
      [0, 0, 0, 0],
    ],
    [3012, 301, 2711],
    [2421, 290, 0, 0],
  ],
  ['a discount on nothing', [line('vatable', 1, 0)], fixed(100), [[0, 0, 0, 0]], [0, 0, 0], [0, 0, 0, 0]],
  ['an empty cart', [], percent(5), [], [0, 0, 0], [0, 0, 0, 0]],
  [
    'a vatable line at rate 0',
    [{ ...line('vatable', 1, 1000, senior), vatRate: 0 }],
    null,
    [[1000, 200, 0, 800]],
    [800, 0, 800],
    [0, 0, 800, 0],
  ],
])('%s', (_name, lines, rule, computedLines, money, tax) => {
  const sale = computeSale(lines, rule);
  expect(
    sale.lines.map((computed) => [
      computed.gross,
      computed.lineDiscountAmount,
      computed.txnDiscountAmount,
      computed.lineTotal,
    ]),
  ).toEqual(computedLines);
  // In the first case 5,997 + 4,500 + 2,779 = 13,276, and 5 % of that rounds to 664, which the
  // shares 300, 225 and 139 add up to exactly. With three lines of 1,004, 10 % is 301, so the last
  // line with a price bears 101 instead of 100, and the free one nothing.
  expect([sale.subtotal, sale.transactionDiscountAmount, sale.total]).toEqual(money);
  // VAT is taken out of the sum of the lines: 5,697 + 2,640 = 8,337 splits into 7,444 and 893.
  expect([sale.vatableSales, sale.taxAmount, sale.vatExemptSales, sale.zeroRatedSales]).toEqual(tax);
});

/** The discount, the VAT in it, the rest of it, and what is left to pay. */
test.each<[string, DiscountRule, boolean | undefined, number[], string]>([
  ['20 % without VAT', senior, undefined, [3200, 1200, 2000, 8000], 'vat_exempt'],
  ['20 % of a price that holds no VAT', senior, false, [2240, 0, 2240, 8960], 'vat_exempt_non_vat_price'],
  [
    '20 % without VAT, named an amount',
    { ...senior, type: 'fixed_amount' },
    true,
    [3200, 1200, 2000, 8000],
    'vat_exempt',
  ],
  ['12.5 %', percent(12.5), true, [1400, 0, 1400, 9800], 'standard'],
  ['an amount above the price', fixed(12_000), true, [11_200, 0, 11_200, 0], 'standard'],
])('%s off 112.00', (_name, rule, inclusive, figures, computation) => {
  // Leaving out the third argument gives the same figures as true: the price includes VAT. With
  // false, the 20 % applies to the full 11,200, which makes 2,240.
  const discount = computeDiscount(rule, 11_200, inclusive);
  const { discountAmount, vatDeducted, discountOnPrice, finalPrice } = discount;
  expect([discountAmount, vatDeducted, discountOnPrice, finalPrice]).toEqual(figures);
  expect(discount.computation).toBe(computation);
});

test('the tax of lines that were priced elsewhere', () => {
  const lines = [
    { taxClass: 'vatable', vatRate: 0.12, net: 11_200 },
    { taxClass: 'vatable', vatRate: 0.12, gross: 2240, net: 0, vatStripped: true },
    { taxClass: 'vatable', net: 300 },
    { taxClass: 'zero_rated', net: 70 },
  ] as const;
  // The first line splits into 10,000 and 1,200. The stripped line counts by its gross, not its
  // net of 0: 2,240 / 1.12 = 2,000. The vatable line without a rate adds its 300 to the exempt
  // sales, making 2,300.
  const tax = { vatableSales: 10_000, taxAmount: 1200, vatExemptSales: 2300, zeroRatedSales: 70 };
  expect(computeTaxBreakdown(lines)).toEqual(tax);
});
