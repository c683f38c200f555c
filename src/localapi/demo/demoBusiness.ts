/** A small shop as data. Money is in pesos, VAT included. */
export const DEMO_PRODUCTS = [
  { name: 'Bottled Water 500ml', sku: 'WTR500', category: 'Beverages', price: 20, cost: 12, received: 120 },
  { name: 'Instant Coffee 3-in-1', sku: 'COF3IN1', category: 'Beverages', price: 12, cost: 8, received: 200 },
  { name: 'Softdrink 1.5L', sku: 'SFT15', category: 'Beverages', price: 75, cost: 58, received: 48 },
  { name: 'Rice 1kg', sku: 'RICE1', category: 'Grocery', price: 60, cost: 45, received: 80, taxClass: 'vat_exempt' },
  { name: 'Canned Sardines', sku: 'SARD155', category: 'Grocery', price: 28, cost: 20, received: 90 },
  { name: 'Instant Noodles', sku: 'NDL55', category: 'Grocery', price: 15, cost: 10, received: 150 },
  { name: 'Bath Soap', sku: 'SOAP90', category: 'Toiletries', price: 35, cost: 24, received: 60 },
  { name: 'Shampoo Sachet', sku: 'SHAM12', category: 'Toiletries', price: 8, cost: 5, received: 6 },
] as const;

export type Sku = (typeof DEMO_PRODUCTS)[number]['sku'];
export type Basket = Partial<Record<Sku, number>>;

const person = (first: string, last: string, phone: string) => ({
  type: 'individual',
  first_name: first,
  last_name: last,
  phone,
});

export const DEMO_CUSTOMERS = [
  { ...person('Maria', 'Santos', '0917 555 0101'), payment_terms: 'net_30', credit_limit: 2000 },
  { ...person('Jun', 'Reyes', '0917 555 0102'), payment_terms: 'net_15', credit_limit: 1500 },
  { type: 'company', company_name: 'Kanto Sari-Sari Store', payment_terms: 'net_30', credit_limit: 10_000 },
];

interface DemoSale {
  basket: Basket;
  method: 'pm_cash' | 'pm_gcash';
  /** The position of the customer in the list above. */
  customer?: number;
}

export const DEMO_SALES: readonly DemoSale[] = [
  { basket: { WTR500: 3, NDL55: 4 }, method: 'pm_cash' },
  { basket: { RICE1: 5, SARD155: 6 }, method: 'pm_cash' },
  { basket: { SFT15: 2, COF3IN1: 10 }, method: 'pm_gcash', customer: 1 },
  { basket: { SOAP90: 2, SHAM12: 4, WTR500: 2 }, method: 'pm_cash' },
  { basket: { NDL55: 10, COF3IN1: 6 }, method: 'pm_gcash' },
  { basket: { RICE1: 3, SFT15: 1 }, method: 'pm_cash', customer: 0 },
];

export const DEMO_ORDERS: readonly { basket: Basket; customer: number; paid?: number }[] = [
  { basket: { RICE1: 20, SARD155: 24, NDL55: 30 }, customer: 2 },
  { basket: { SOAP90: 4, COF3IN1: 20 }, customer: 0, paid: 200 },
];

export const DEMO_EXPENSES = [
  { description: 'Electric bill', amount: 1850, category: 'Utilities' },
  { description: 'Store supplies (plastic bags, tape)', amount: 320, category: 'Supplies' },
  { description: 'Delivery tricycle fare', amount: 150, category: 'Transportation' },
];
