import { find, press, type } from '../host/phone';
import { replies } from '../host/replies';
import { onPhone, startOnline } from '../shop';

/** An owner with a server opens a branch, gives it a price of its own, and invites somebody to it. */
export default async function branches(): Promise<void> {
  const davao = { id: 3, name: 'Davao', code: 'DVO', is_main: true, users_count: 1 };
  const rice = { id: 5, name: 'Rice', selling_price: 50 };
  replies['/admin/branches'] = [200, { data: [davao] }];
  replies['/branch/products'] = [200, { data: [{ product: rice, selling_price: null }] }];
  const categories = Array.from({ length: 99 }, (_, index) => ({ id: index, name: `Shelf ${index + 1}` }));
  replies['/products/categories'] = [200, { data: categories }];
  replies['/admin/roles'] = [200, { data: [{ id: 1, name: 'Cashier' }] }];
  await startOnline(davao);

  if (onPhone) await press('Manage');
  await press('Administration');
  await press('Branches');
  await press('Add branch');
  await type('Name', 'Cebu');
  await type('Code', 'ceb');
  await press('Save');
  await find('Branch created');
  await press('Open DVO · Davao');
  await press('Edit');
  await press('Save');
  await find('Branch updated');

  if (onPhone) await press('Manage');
  await press('Users');
  await press('Invite user');
  await type('Full name', 'Ana Reyes');
  await type('Email address', 'ana@shop.example');
  await press('Cashier');
  await press('Davao');
  await press('Send invitation');
  await find('Invitation sent');

  if (onPhone) await press('Inventory');
  await press('Products');
  await press('Branch Catalog');
  await press(/^Category filter/);
  await type('Search', 'shelf 9');
  await press('Shelf 90');
  // The list opens there, and all rows before it can be reached.
  await press(/^Category filter/);
  await find('Shelf 80');
  await type('Search', 'shelf');
  await press('All categories');
  await press('Open Rice');
  await type('Branch price', '55');
  await press('Save');
  await find('Branch price saved');

  await press('Open Rice');
  await type('Branch price', '60');
  await press('Remove from branch catalog');
  await press('Remove');
  // Nothing asks about the price of a product that is gone.
  await press('Add');
}
