import { find, goBack, press, type } from '../host/phone';
import { onPhone, startShop } from '../shop';

/** The owner makes a role, gives it to a helper, and the helper unlocks the device. */
export default async function newHelper(): Promise<void> {
  await startShop();
  if (onPhone) await press('Manage');
  await press('Administration');
  await press('Roles');
  await press('New role');
  await type('Role name', 'Counter');
  await press('Create and set permissions');
  await press(onPhone ? 'Cashier' : /^Cashier/);
  await press('Credit notes: View');
  await press(onPhone ? 'Save' : 'Save 14 changes');
  await find('Permissions updated');

  goBack();
  await find('Showing 4 of 4');
  if (onPhone) await press('Manage');
  await press('Users');
  await press('Add user');
  await type('User name', 'Ana Reyes');
  await press('PIN');
  await type('PIN', '2222');
  await type('Confirm PIN', '2222');
  await press('Counter');
  await press('Create user');
  await find('Showing 2 of 2');

  if (onPhone) await press('Dashboard');
  await press('Account');
  await press('Log out');
  await press('Sign out');
  await press('Ana Reyes');
  await type('PIN', '2222');
  await press('Sign in');
  await find('Quick Actions');
}
