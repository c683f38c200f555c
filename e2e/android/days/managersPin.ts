import { find, goBack, press, type } from '../host/phone';
import { onPhone, startShop } from '../shop';

/** A cashier takes over the till, gives a discount and voids the sale, each with the owner's PIN. */
export default async function managersPin(): Promise<void> {
  await startShop({ withSampleData: true });
  if (onPhone) await press('Manage');
  await press('Administration');
  await press('Discount Types');
  await press('Add type');
  await type('Name', 'Friend');
  await type('Code', 'friend');
  await type('Value (%)', '10');
  await press('Requires approval');
  await press('Save');
  await find('Open Friend');
  if (onPhone) await press('Manage');
  await press('Users');
  await press('Add user');
  await type('User name', 'Ben Cruz');
  await press('PIN');
  await type('PIN', '2222');
  await type('Confirm PIN', '2222');
  await press('Cashier');
  await press('Create user');
  await find('Showing 2 of 2');
  await openRegister();
  await press('Back to Register menu');
  await press('Dashboard');
  await press('Account');
  await press('Log out');
  await press('Sign out');

  await press('Ben Cruz');
  await type('PIN', '2222');
  await press('Sign in');
  await openRegister();
  await type('Counted cash in drawer', '500');
  await type('Administrator PIN', '1234');
  await press('Close their shift & open mine');

  await press(/^Bath Soap/);
  if (onPhone) await press(/^Review sale/);
  await press('Add discount');
  await press(/^Friend/);
  await type("Manager's PIN", '1234');
  await press('Approve');
  await press('Charge 31.50');
  await press('Complete sale · 31.50');
  await press('Next sale');
  await press('Back to Register menu');

  if (onPhone) await press('Register');
  await press('Transactions');
  if (onPhone) await press('Filters');
  await press('Status: All statuses');
  await press('Voided');
  await press('Status: Voided');
  await press('All statuses');
  await press('Open SI-000007');
  await press('Request Void');
  await type('Reason', 'Rung up twice');
  await press('Continue');
  await type('Manager PIN', '1234');
  await press('Void now');
  await find('Voided SI-000007');

  // The owner, who is signed in already, ends Ben's shift without any PIN.
  if (onPhone) goBack();
  await press('Dashboard');
  await press('Account');
  await press('Log out');
  await press('Sign out');
  await press('Maria Santos');
  await type('PIN', '1234');
  await press('Sign in');
  await openRegister();
  await type('Counted cash in drawer', '531.50');
  await press('Close their shift & open mine');
  await find(/^Bath Soap/);
}

async function openRegister(): Promise<void> {
  await press('Dashboard');
  await press('New Sale');
  await type('Opening cash', '500');
  await press('Open shift');
}
