import { type Centavos, roundCentavos, VAT_RATE } from './money';

export type TaxClass = 'vatable' | 'zero_rated' | 'vat_exempt';

/**
 * `value` is a percentage, or centavos for a fixed amount. Discounts that remove VAT always read it as a percentage.
 */
export interface DiscountRule {
  type: 'percentage' | 'fixed_amount';
  value: number;
  requiresVatExemption: boolean;
}

/** Money in whole centavos, VAT included; the quantity in the selling unit. */
export interface SaleLine {
  taxClass: TaxClass;
  vatRate: number;
  quantity: number;
  unitPrice: Centavos;
  lineDiscount?: DiscountRule | null;
}

export interface ComputedLine<L extends SaleLine = SaleLine> {
  input: L;
  gross: Centavos;
  lineDiscountAmount: Centavos;
  /** The line's share of the sale's discount. */
  txnDiscountAmount: Centavos;
  discountAmount: Centavos;
  vatStripped: boolean;
  lineTotal: Centavos;
}

export interface SaleComputation<L extends SaleLine = SaleLine> extends TaxBreakdown {
  lines: ComputedLine<L>[];
  /** After the lines' own discounts, before the sale's. */
  subtotal: Centavos;
  transactionDiscountAmount: Centavos;
  total: Centavos;
}

/** How a discount is made up. Amounts are in centavos, and each is rounded separately. */
export interface DiscountBreakdown {
  /** The removed VAT plus the discount on the price. */
  discountAmount: Centavos;
  vatDeducted: Centavos;
  discountOnPrice: Centavos;
  finalPrice: Centavos;
  /** The VAT was removed, there was no VAT to remove, or the VAT stays. */
  computation: 'vat_exempt' | 'vat_exempt_non_vat_price' | 'standard';
}

/** What a line adds to the tax figures. */
interface TaxLine {
  taxClass: TaxClass;
  vatRate?: number;
  /** Before any discount, the same as `net` by default. */
  gross?: Centavos;
  net: Centavos;
  /** A discount removed the VAT. */
  vatStripped?: boolean;
}

/** Each figure is rounded separately, so together they need not give the total. */
export interface TaxBreakdown {
  vatableSales: Centavos;
  taxAmount: Centavos;
  vatExemptSales: Centavos;
  zeroRatedSales: Centavos;
}

export function computeSale<L extends SaleLine>(
  saleLines: readonly L[],
  transactionDiscount: DiscountRule | null = null,
): SaleComputation<L> {
  const priced = saleLines.map((input) => {
    const gross = roundCentavos(input.quantity * input.unitPrice);
    const inclusive = includesVat(input);
    const discount = input.lineDiscount ? computeDiscount(input.lineDiscount, gross, inclusive).discountAmount : 0;
    return { input, gross, discount, net: gross - discount, inclusive };
  });
  const subtotal = sum(priced.map(({ net }) => net));
  const rule = subtotal > 0 ? transactionDiscount : null;
  const shares = rule ? shareDiscount(rule, priced, subtotal) : priced.map(() => 0);

  const lines = priced.map(({ input, gross, discount, net, inclusive }, index): ComputedLine<L> => {
    const share = shares[index] ?? 0;
    return {
      input,
      gross,
      lineDiscountAmount: discount,
      txnDiscountAmount: share,
      discountAmount: discount + share,
      vatStripped:
        inclusive && (input.lineDiscount?.requiresVatExemption === true || rule?.requiresVatExemption === true),
      lineTotal: net - share,
    };
  });
  return {
    lines,
    subtotal,
    transactionDiscountAmount: sum(shares),
    total: sum(lines.map(({ lineTotal }) => lineTotal)),
    ...computeTaxBreakdown(lines.map(taxLine)),
  };
}

/** A discount that removes VAT first takes the VAT out of the price, then its percentage off the rest. */
export function computeDiscount(rule: DiscountRule, amount: Centavos, inclusive = true): DiscountBreakdown {
  const { type, value, requiresVatExemption } = rule;
  const price = requiresVatExemption && inclusive ? amount / (1 + VAT_RATE) : amount;
  const vat = amount - price;
  const onPrice = requiresVatExemption || type === 'percentage' ? (price * value) / 100 : Math.min(value, amount);
  const exemption = inclusive ? 'vat_exempt' : 'vat_exempt_non_vat_price';
  return {
    discountAmount: roundCentavos(onPrice + vat),
    vatDeducted: roundCentavos(vat),
    discountOnPrice: roundCentavos(onPrice),
    finalPrice: roundCentavos(price - onPrice),
    computation: requiresVatExemption ? exemption : 'standard',
  };
}

function taxLine({ input, gross, lineTotal: net, vatStripped }: ComputedLine): TaxLine {
  const { taxClass, vatRate } = input;
  return { taxClass, vatRate, gross, net, vatStripped };
}

export function computeTaxBreakdown(lines: readonly TaxLine[]): TaxBreakdown {
  const sums: TaxBreakdown = { vatableSales: 0, taxAmount: 0, vatExemptSales: 0, zeroRatedSales: 0 };
  for (const { net, gross = net, taxClass, vatRate = 0, vatStripped } of lines) {
    if (net <= 0 && gross <= 0) continue;
    if (taxClass === 'zero_rated') sums.zeroRatedSales += net;
    else if (taxClass === 'vat_exempt' || vatRate <= 0) sums.vatExemptSales += net;
    else if (vatStripped) sums.vatExemptSales += gross / (1 + vatRate);
    else {
      const base = net / (1 + vatRate);
      sums.vatableSales += base;
      sums.taxAmount += net - base;
    }
  }
  return {
    vatableSales: roundCentavos(sums.vatableSales),
    taxAmount: roundCentavos(sums.taxAmount),
    vatExemptSales: roundCentavos(sums.vatExemptSales),
    zeroRatedSales: roundCentavos(sums.zeroRatedSales),
  };
}

export function includesVat({ taxClass, vatRate }: Pick<SaleLine, 'taxClass' | 'vatRate'>): boolean {
  return taxClass === 'vatable' && vatRate > 0;
}

function shareDiscount(
  rule: DiscountRule,
  lines: readonly { net: Centavos; inclusive: boolean }[],
  subtotal: Centavos,
): Centavos[] {
  if (rule.requiresVatExemption) {
    return lines.map(({ net, inclusive }) => computeDiscount(rule, net, inclusive).discountAmount);
  }
  return shareOut(
    computeDiscount(rule, subtotal).discountAmount,
    lines.map(({ net }) => net),
  );
}

/** Splits an amount in these proportions. The last part that isn't 0 gets the difference from rounding. */
export function shareOut(amount: Centavos, parts: readonly number[]): Centavos[] {
  const whole = sum(parts) || 1;
  const shares = parts.map((part) => roundCentavos((amount * part) / whole));
  const rest = amount - sum(shares);
  const last = parts.findLastIndex((part) => part > 0);
  return shares.map((share, index) => (index === last ? share + rest : share));
}

function sum(amounts: readonly Centavos[]): Centavos {
  return amounts.reduce((total, amount) => total + amount, 0);
}
