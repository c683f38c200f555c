import { find, findPrinted, press, type } from '../host/phone';
import { replies } from '../host/replies';
import { onPhone, startOnline } from '../shop';

/** An owner with a server invoices an order that has shipping, and collects a part of it. */
export default async function invoicing(): Promise<void> {
  const davao = { id: 3, name: 'Davao', is_main: true };
  const order = {
    id: 9,
    order_no: 'SO-9',
    status: 'confirmed',
    payment_status: 'unpaid',
    order_date: '2026-03-02',
    customer: { id: 4, company_name: 'Aling Nena' },
    items: [{ id: 1, description: 'Rice', quantity: 2, unit_price: 50, line_total: 100 }],
    subtotal: 100,
    shipping_amount: 40.5,
    total: 140.5,
    amount_due: 140.5,
  };
  const invoice = { id: 12, invoice_no: 'INV-9', status: 'sent', total: 140.5, amount_due: 140.5 };
  replies['/orders'] = [200, { data: [order], total: 1, last_page: 1 }];
  replies['/orders/9'] = [200, { data: order }];
  replies['/payment-methods'] = [200, { data: [{ id: 1, name: 'Cash', type: 'cash', is_active: true }] }];
  replies['/settings/tenant'] = [200, { data: { name: 'Botika Ana', logo_url: 'https://shop.test/logo.png' } }];
  replies['/invoices/12'] = [200, { data: invoice }];
  replies['/payments/invoices/12/apply'] = [200, { payment: { id: 5, payment_no: 'PAY-5' } }];
  replies['/logo.png'] = [200, 'a picture'];
  await startOnline(davao);

  await press(onPhone ? 'Finance' : 'Accounts Receivable');
  await press('Orders');
  await press('Open Aling Nena');
  await find('₱40.50');
  replies['/orders/9'] = [200, { data: { ...order, invoice, invoices: [invoice] } }];
  await press('Generate invoice');
  await find('Invoice generated');
  await press('Print');
  await press('Invoice · with header');
  await findPrinted(/src="data:image\/png;base64,[^]*Botika Ana/);
  await press('Collect payment');
  await type('Amount', '70');
  await press('Collect Payment');
  await find('Payment recorded');
  await press('Done');
}
