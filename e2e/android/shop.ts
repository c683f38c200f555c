import { setup } from './host/engine';
import { find, press, type } from './host/phone';

export const onPhone = setup.size.width < 900;

/** Walks the first start as a new owner does, up to the dashboard. */
export async function startShop({ withSampleData = false } = {}): Promise<void> {
  await press('Use offline');
  await type('Your name', 'Maria Santos');
  await type('PIN', '1234');
  await type('Confirm pin', '1234');
  await press('Create account');
  await press('I have written it down');
  await type('Business name', 'Corner Store');
  if (withSampleData) await press('Add sample data');
  await press('Start Selling');
  await find('Quick Actions');
}

/** Ten bottles of syrup come in as one lot, to be sold for 25.00 each. The date is typed as MMDDYYYY. */
export async function receiveSyrup(lot: string, expiry: string): Promise<void> {
  await press('Add Product');
  await type('Product name', 'Syrup');
  await type('Cost', '15');
  await type('Selling price', '25');
  await press('Track lot & expiry');
  await press('Create Product');
  await find('Product created');

  await press('Dashboard');
  await press('Receive Stock');
  await press('Receive stock');
  await type('Search products to add', 'syr');
  await press(/^Syrup/);
  await type('Quantity of Syrup', '10');
  await type('Lot number of Syrup', lot);
  await type('Expiry date of Syrup', expiry);
  await press('Receive now');
  await find('Stock received');
}

export async function signIn(): Promise<void> {
  await type('PIN', '1234');
  await press('Sign in');
  await find('Quick Actions');
}

/** Behind a tab on a phone, in the menu on a tablet. */
export async function openSettings(page: RegExp): Promise<void> {
  if (onPhone) await press('Manage');
  await press(/^Settings/);
  await press(page);
}
