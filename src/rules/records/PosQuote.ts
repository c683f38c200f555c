/** A cart as the backend prices it. Money is in pesos. */
export interface PosQuote {
  /** In the order of the cart's lines. */
  items: PosQuoteItem[];
  subtotal: number;
  /** The discount on the whole sale. */
  discount_amount: number;
  total_amount: number;
  tax: { vatable_sales: number; tax_amount: number; vat_exempt_sales: number; zero_rated_sales: number };
}

export interface PosQuoteItem {
  product_id: string;
  variant_id: string | null;
  product_batch_id: string | null;
  quantity: number;
  sell_uom: 'base' | 'pack';
  /** Of one selling unit. */
  unit_price: number;
  price_level_id: string | null;
  is_vat_inclusive: boolean;
  tax_class: string;
  vat_rate: number;
  discount_type_id: string | null;
  /** The line's own discount. */
  discount_amount: number;
  line_total: number;
  vat_stripped: boolean;
}
