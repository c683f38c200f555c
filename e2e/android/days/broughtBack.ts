import { find, findPrinted, press, typeKeys } from '../host/phone';
import { onPhone, startShop } from '../shop';

/** A store gives a part of its order back, and takes the delivery receipt along. */
export default async function broughtBack(): Promise<void> {
  await startShop({ withSampleData: true });
  await press(onPhone ? 'Finance' : 'Accounts Receivable');
  await press('Orders');
  await press('Open Kanto Sari-Sari Store');
  await find('Confirmed');
  if (onPhone) await press('More actions');
  await press('Process return');
  await typeKeys('Quantity of Canned Sardines', '12');
  await press('Damaged');
  await press(/^Return ₱336\b/);
  await find(/^Return RET-000001 done/);
  await press(/^Returns/);
  await find('RET-000001');
  await press('Print');
  await press('Print delivery receipt');
  await findPrinted(/DELIVER TO[^]*Kanto[^]*RETURNS AFTER SALE[^]*RET-000001/);
  await press(onPhone ? 'Register' : 'Dashboard');
  await press('Returns');
  await press(/^Open RET-000001/);
  await find('Partially Returned');
}
