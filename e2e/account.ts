import type { Page } from '@playwright/test';

/** A new customer who owes for an order of each total, the oldest first. The result is the customer's id. */
export function sellOnCredit(page: Page, name: string, totals: number[]): Promise<string> {
  return page.evaluate(
    async ([company_name, orders]) => {
      const api = globalThis.shopApi;
      if (!api) throw new Error('The shop does not answer.');
      const { data: customer } = await api.post('/customers', { type: 'company', company_name });
      const { data: service } = await api.post('/products', {
        name: `For ${company_name}`,
        type: 'service',
        selling_price: 1,
      });
      for (const [index, unit_price] of orders.entries()) {
        const order_date = new Date(Date.now() - (orders.length - index) * 40 * 86_400_000).toISOString().slice(0, 10);
        const items = [{ product_id: service.id, quantity: 1, unit_price }];
        await api.post('/orders/complete', { customer_id: customer.id, order_date, items });
      }
      return customer.id;
    },
    [name, totals] as const,
  );
}
