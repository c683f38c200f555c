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
