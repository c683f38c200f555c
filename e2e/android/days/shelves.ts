import { find, press, type, typeKeys } from '../host/phone';
import { onPhone, receiveSyrup, startShop } from '../shop';

/** An owner counts a lot that expires soon, and writes it off. */
export default async function shelves(): Promise<void> {
  await startShop();
  await receiveSyrup('A-1', inDays(3));

  await openInventory('Adjustments');
  await press('New adjustment');
  await type('Search name, SKU or barcode', 'syr');
  await press(/^Syrup/);
  await typeKeys('Physical count for A-1', '1250');
  await type('Reason', 'Monthly count');
  await press('Submit for approval');
  await find('Stock adjusted');

  await openInventory('Expiry Tracking');
  await press(/^≤ 7d/);
  await find(/1250 left/);
  await press('Open Syrup');
  if (onPhone) await press('Dispose lot');
  await press('All');
  await press('Send for approval');
  await find('Disposal recorded');
  await find('No lots in this window.');
}

/** On a tablet, the menu shows the other pages once one of them is open. */
async function openInventory(page: string): Promise<void> {
  if (onPhone) await press('Inventory');
  await press(page);
}

/** As it is typed: 12312026. */
function inDays(days: number): string {
  const [year = '', month, day] = new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10).split('-');
  return `${month}${day}${year}`;
}
