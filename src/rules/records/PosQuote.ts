import type { Pesos } from '@/rules/money';

/** A cart as the backend prices it. */
export interface PosQuote {
  /** In the order of the cart's lines. */
  items: PosQuoteItem[];
  subtotal: Pesos;
  /** The discount on the whole sale. */
  discount_amount: Pesos;
  total_amount: Pesos;
  tax: { vatable_sales: Pesos; tax_amount: Pesos; vat_exempt_sales: Pesos; zero_rated_sales: Pesos };
}

export interface PosQuoteItem {
  product_id: string;
  variant_id: string | null;
  product_batch_id: string | null;
  quantity: number;
  sell_uom: 'base' | 'pack';
  /** Of one selling unit. */
  unit_price: Pesos;
  price_level_id: string | null;
  is_vat_inclusive: boolean;
  tax_class: string;
  vat_rate: number;
  discount_type_id: string | null;
  /** The line's own discount. */
  discount_amount: Pesos;
  line_total: Pesos;
  vat_stripped: boolean;
}
