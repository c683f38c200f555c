import { type Centavos, pesosToCentavos, roundCentavos } from '@/rules/money';
import { shareOut } from '@/rules/saleCalculator';
import { num, str } from '@/rules/wire';

type Amount = number | string | null;
type Text = string | null;

interface DiscountType {
  name?: Text;
  code?: Text;
}

/** What receipts read of a register sale; a server may send amounts as texts. */
export interface ReceiptSale {
  transaction_no?: Text;
  transacted_at?: Text;
  status?: Text;
  customer?: { first_name?: Text; last_name?: Text } | null;
  customer_name?: Text;
  items?: readonly ReceiptSaleItem[];
  /** After line discounts, before the discount on the whole sale. */
  subtotal?: Amount;
  discount_amount?: Amount;
  discount_type?: DiscountType | null;
  discount_id_number?: Text;
  total_amount?: Amount;
  credit_note_applications?: readonly { credit_note?: { credit_note_no?: Text } | null; amount_applied?: Amount }[];
  points_redeemed?: Amount;
  points_earned?: Amount;
  payments?: readonly { payment_method?: { name?: Text } | null; amount?: Amount }[];
  change_given?: Amount;
}

interface ReceiptSaleItem {
  product_name?: Text;
  variant_name?: Text;
  quantity?: Amount;
  unit?: Text;
  unit_price?: Amount;
  discount_amount?: Amount;
  /**
   * Only the line's own discount, without its share of the sale's. Not every server sends it, and for older sales it may
   * be wrong.
   */
  line_discount_amount?: Amount;
  discount_type?: DiscountType | null;
  discount_id_number?: Text;
  lot_number?: Text;
  expiry_date?: Text;
}

/** A sale as both forms of the receipt print it. Money is in centavos; what is missing is an empty text or 0. */
export interface Receipt {
  number: string;
  soldAt: string;
  voided: boolean;
  customer: string;
  discountIds: string[];
  lines: ReceiptLine[];
  gross: Centavos;
  lineDiscounts: Centavos;
  subtotal: Centavos;
  discount: Centavos;
  discountCode: string;
  total: Centavos;
  creditNotes: { number: string; amount: Centavos }[];
  pointsRedeemed: number;
  pointsEarned: number;
  payments: { method: string; amount: Centavos }[];
  change: Centavos;
}

export interface ReceiptLine {
  name: string;
  variant: string;
  quantity: number;
  unit: string;
  unitPrice: Centavos;
  gross: Centavos;
  discount: Centavos;
  discountCode: string;
  lot: string;
  expiry: string;
}

export function readReceipt(sale: ReceiptSale): Receipt {
  const items = sale.items ?? [];
  const gross = sum(items.map(grossOf));
  const subtotal = centavos(sale.subtotal);
  const lineDiscounts = Math.max(0, gross - subtotal);
  const discounts = ownDiscounts(items, subtotal, lineDiscounts);
  return {
    number: text(sale.transaction_no),
    soldAt: text(sale.transacted_at),
    voided: sale.status === 'voided' || sale.status === 'cancelled',
    customer: txnCustomerName(sale),
    discountIds: txnDiscountIds(sale),
    lines: items.map((item, index) => readLine(item, discounts[index] ?? 0)),
    gross,
    lineDiscounts,
    subtotal,
    discount: centavos(sale.discount_amount),
    discountCode: text(sale.discount_type?.code),
    total: centavos(sale.total_amount),
    creditNotes: (sale.credit_note_applications ?? []).map((applied) => ({
      number: text(applied.credit_note?.credit_note_no),
      amount: centavos(applied.amount_applied),
    })),
    pointsRedeemed: Math.trunc(num(sale.points_redeemed)),
    pointsEarned: Math.trunc(num(sale.points_earned)),
    payments: (sale.payments ?? []).map(({ payment_method: method, amount }) => ({
      method: text(method?.name),
      amount: centavos(amount),
    })),
    change: centavos(sale.change_given),
  };
}

/** The linked customer, else the name that a walk-in customer gave. */
export function txnCustomerName({ customer, customer_name: walkIn }: ReceiptSale): string {
  return [text(customer?.first_name), text(customer?.last_name)].filter(Boolean).join(' ') || text(walkIn);
}

/** The ID numbers that discounts needed, each once. */
export function txnDiscountIds(sale: ReceiptSale): string[] {
  const written = [sale, ...(sale.items ?? [])].map((holder) => text(holder.discount_id_number)).filter(Boolean);
  const same = written.map((id) => id.toLowerCase());
  return written.filter((_, index) => same.indexOf(same[index] ?? '') === index);
}

export function txnDiscountCaption(sale: ReceiptSale): string {
  const type = text(sale.discount_type?.name) || text(sale.discount_type?.code);
  const ids = txnDiscountIds(sale).join(', ');
  return ['Discount', type, ids && `ID ${ids}`].filter(Boolean).join(' · ');
}

function readLine(item: ReceiptSaleItem, discount: Centavos): ReceiptLine {
  return {
    name: text(item.product_name),
    variant: text(item.variant_name),
    quantity: num(item.quantity),
    unit: text(item.unit),
    unitPrice: centavos(item.unit_price),
    gross: grossOf(item),
    discount,
    discountCode: text(item.discount_type?.code),
    lot: text(item.lot_number),
    expiry: text(item.expiry_date),
  };
}

function grossOf(item: ReceiptSaleItem): Centavos {
  return roundCentavos(num(item.quantity) * centavos(item.unit_price));
}

/**
 * How much each line takes off by itself. The backend's figures may include the line's share of the sale's discount,
 * which is printed only once, below. That discount took about the same part of every line, so it can be undone.
 */
function ownDiscounts(items: readonly ReceiptSaleItem[], subtotal: Centavos, total: Centavos): Centavos[] {
  const sent = items.map((item) => centavos(item.line_discount_amount ?? item.discount_amount));
  if (sum(sent) === total) return sent;
  const paid = (item: ReceiptSaleItem) => grossOf(item) - centavos(item.discount_amount);
  const scale = subtotal / Math.max(1, sum(items.map(paid)));
  const own = items.map((item) => (item.discount_type ? Math.max(0, grossOf(item) - paid(item) * scale) : 0));
  return shareOut(total, own);
}

function centavos(amount: Amount | undefined): Centavos {
  return pesosToCentavos(num(amount));
}

function text(value: Text | undefined): string {
  return str(value)?.trim() ?? '';
}

function sum(amounts: readonly Centavos[]): Centavos {
  return amounts.reduce((total, amount) => total + amount, 0);
}
