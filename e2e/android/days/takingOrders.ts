import { find, findPrinted, press, scanCode, type, typeKeys, wait } from '../host/phone';
import { whileBusy } from '../host/waiting';
import { onPhone, startShop } from '../shop';

/** An order is typed for a customer on account, and a price list goes out with it. */
export default async function takingOrders(): Promise<void> {
  await startShop({ withSampleData: true });
  await press(onPhone ? 'Finance' : 'Accounts Receivable');
  await press('Orders');
  await press('New');
  await press('Choose customer');
  await press(/^Kanto/);
  if (onPhone) await press('Add item');
  await type(onPhone ? 'Search products' : 'Search products to add', 'soap');
  await press(/^Bath Soap/);
  await typeKeys('Quantity of Bath Soap', '12.5');
  if (onPhone) await press('Batch, price & discount of Bath Soap');
  await typeKeys('Unit price of Bath Soap', '30');
  // Until the line has moved up again. What the scan adds moves it down, before the phone hears of the taps there.
  await wait(3000);
  await whileBusy(async () => {
    await scanCode('SOAP90');
    await typeKeys('Quantity of Bath Soap', onPhone ? '11.5' : '12.5');
    await typeKeys('Unit price of Bath Soap', '32');
    if (onPhone) await press('More Bath Soap');
  });
  await type('Discount on Bath Soap', '10');
  await find('₱360.00');
  await press('Create order');
  await find(/^Order SO-\d+ completed$/);

  if (onPhone) await press('Inventory');
  await press(/^Products/);
  await press('Price List');
  await press('Print');
  await press('Share PDF');
  await findPrinted(/<html[^]*Product Price List[^]*Bath Soap/);
}
