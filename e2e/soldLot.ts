import type { Page } from '@playwright/test';

/**
 * A hundred bottles of syrup in lot "L-1", some of them sold: at the register to a customer who leaves her name and to
 * others who don't, and by an order to a pharmacy. Both bring some back. Gives the lot and its product.
 */
export function sellLot(
  page: Page,
  { others = 0, expiry = '2099-12-31' } = {},
): Promise<{ lot: string; product: string }> {
  return page.evaluate(
    async ([walkIns, expiry_date]) => {
      const api = globalThis.shopApi;
      if (!api) throw new Error('The shop does not answer.');
      const { data: syrup } = await api.post('/products', {
        name: 'Syrup <60 ml> & spoon',
        barcode: '480000000017',
        type: 'physical',
        is_trackable: true,
        track_batches: true,
        cost_price: 40,
        selling_price: 50,
      });
      const { data: receipt } = await api.post('/inventory/goods-receipts', {
        received_date: '2026-03-01',
        supplier_name: 'Mercury',
        items: [{ product_id: syrup.id, quantity: 100, unit_cost: 40, lot_number: 'L-1', expiry_date }],
      });
      await api.post(`/inventory/goods-receipts/${receipt.data.id}/confirm`);
      const { data: shift } = await api.post('/pos/sessions/open', {
        terminal_id: 'local-terminal',
        opening_cash: 1000,
      });
      const sell = async (bottles: number, buyer: object) => {
        const { data } = await api.post('/pos/transactions', {
          session_id: shift.id,
          items: [{ product_id: syrup.id, quantity: bottles, unit_price: 50 }],
          payments: [{ payment_method_id: 'pm_cash', amount: 50 * bottles }],
          ...buyer,
        });
        return data;
      };
      const sale = await sell(5, { customer_name: 'Aling Peña' });
      const back = { reason: 'customer_changed_mind' };
      const good = { condition: 'good', is_restockable: true };
      await api.post(`/pos/transactions/${sale.id}/returns`, {
        ...back,
        items: [{ pos_transaction_item_id: sale.items[0].id, quantity_returned: 2, ...good }],
      });
      const { data: pharmacy } = await api.post('/customers', {
        type: 'company',
        company_name: 'Botika <Ana> & Co',
        phone: '0917 123 4567',
        fda_license_no: 'LTO-30001',
        addresses: [{ address_line1: '12 Rizal St', city: 'Cebu City' }],
      });
      const { data: completed } = await api.post('/orders/complete', {
        customer_id: pharmacy.id,
        items: [{ product_id: syrup.id, quantity: 20, unit_price: 50 }],
      });
      const lines = await api.get(`/orders/${completed.order.id}/returnable-items`);
      await api.post(`/orders/${completed.order.id}/returns`, {
        ...back,
        items: [{ order_item_id: lines.data.data[0].id, quantity_returned: 4, ...good }],
      });
      for (let walkIn = 0; walkIn < walkIns; walkIn += 1) await sell(1, {});
      const { data: lots } = await api.get(`/products/${syrup.id}/batches`);
      return { lot: lots.data[0].id, product: syrup.id };
    },
    [others, expiry] as const,
  );
}
