import { lift } from '../host/fingers';
import { find, hold, press, type, wait } from '../host/phone';
import { onPhone, startShop } from '../shop';

/** An owner sets up what the shop measures in, takes off, is paid with and deposits to, and finds a product of hers. */
export default async function lists(): Promise<void> {
  await startShop({ withSampleData: true });

  if (onPhone) await press('Manage');
  await press(/^Administration/);
  await open('Units of Measure');
  await press('Add unit');
  await type('Unit name', 'Tray');
  await press('Save');
  await find('Unit created');

  await open('Payment Methods');
  await press('Add method');
  await type('Name', 'Maya');
  await press('E-wallet');
  await press('Save');
  await find('Payment method created');

  await open('Discount Types');
  await press('Add type');
  await type('Name', 'Suki');
  await type('Code', 'suki');
  await type('Value (%)', '10');
  await press('Save');
  await find('Discount type created');

  await open('Bank Accounts');
  await press('Add account');
  await type('Bank name', 'Island Savings');
  await type('Account name', 'Corner Store');
  await press('Save');
  await find('Bank account created');

  await press('Inventory');
  await press(/^Stock Levels/);
  await type('Search products', 'sardines');
  await find('1 item');
  await type('Search products', 'soap');
  // The finger already lies there when the list gives its row another product.
  const finger = await hold(/^Open Canned Sardines/);
  await find(/^Open Bath Soap/);
  lift(finger);
  await press('Clear search');

  await press(onPhone ? 'Register' : 'Dashboard');
  await press(/^Transactions/);
  if (onPhone) await press('Filters');
  // What is typed only counts once the field is left, and the press waits for it.
  await type('From date', '01/01/2026');
  const resting = await hold(/^Open /);
  await wait(200);
  lift(resting);
  await find('Transaction Details');
  await press('Close');

  if (onPhone) return;
  await press('Dashboard');
  await type('Search everything', 'sardines');
  await press(/^Canned Sardines/);
  await find('SARD155');
}

async function open(page: string): Promise<void> {
  if (onPhone) await press('Manage');
  await press(new RegExp(`^${page}`));
}
