import { expect, type Page } from '@playwright/test';

import { breakPath } from './account';
import { button, leaveFor, openPage, OWNER, pressBack, startShop, test, unlock } from './shop';

const ANA = { name: 'Ana Reyes', pin: '2222' };

const field = (page: Page, name: string) => page.getByLabel(name, { exact: true });

async function lock(page: Page): Promise<void> {
  await openPage(page, '/online/dashboard');
  await button(page, 'Account').click();
  await button(page, 'Log out').click();
  await button(page, 'Sign out').click();
  await field(page, 'PIN').waitFor();
}

test('a helper finds what her role allows, until she is deactivated', async ({ page }, { project }) => {
  const phone = project.name === 'phone';
  await startShop(page);

  // A role, from a template and with two actions changed.
  await openPage(page, '/online/roles');
  await button(page, 'New role').click();
  await field(page, 'Role name').fill('Counter');
  await button(page, 'Create and set permissions').dblclick();
  await expect(page.getByText('0 of 80 permissions')).toBeVisible();
  await page.getByRole('radio', { name: /^Cashier/ }).click();
  for (const module of ['Reports', 'Payments']) {
    await page.getByPlaceholder(/^Search (modules|areas)/).fill(module);
    await button(page, new RegExp(`^${module}\\b.* Show actions$`)).click();
    await page.getByRole(phone ? 'switch' : 'checkbox', { name: 'See' }).click();
  }
  await expect(page.getByText('13 of 80 permissions')).toBeVisible();

  const question = page.getByRole('dialog', { name: 'Discard unsaved changes?' });
  for (const leave of [() => pressBack(page), () => button(page, 'Dashboard').click()]) {
    await leave();
    await expect(question).toContainText('You have 13 unsaved changes to Counter. Leaving now will lose them.');
    await button(page, 'Keep editing').click();
    await expect(question).toBeHidden();
  }

  // A failed save keeps the changes, and a list that can't be refreshed keeps the editor open.
  const id = new URL(page.url()).pathname.split('/').at(-1);
  const save = button(page, phone ? 'Save' : /^Save 13 changes/);
  const permissions = `/admin/roles/${id}/permissions`;
  const mendSave = await breakPath(page, permissions);
  await save.click();
  await expect(page.getByText('The disk is full')).toBeVisible();
  await mendSave();
  const mendList = await breakPath(page, '/admin/roles', permissions);
  await save.dblclick();
  await expect(page.getByText('Permissions updated')).toHaveCount(1);
  await expect(page.getByText(phone ? 'No unsaved changes.' : 'Saved · 0 staff members updated')).toBeVisible();
  await mendList();
  await pressBack(page);
  await expect(button(page, 'Open Counter')).toContainText('13 permissions');
  await expect(button(page, /^Open /)).toHaveCount(4);

  // Somebody else has that name. A refusal keeps what was typed.
  await openPage(page, '/online/users');
  await button(page, 'Add user').click();
  await field(page, 'User name').fill(OWNER.name.toLowerCase());
  await page.getByRole('radio', { name: 'PIN' }).click();
  await field(page, 'PIN').fill(ANA.pin);
  await field(page, 'Confirm PIN').fill(ANA.pin);
  await page.getByRole('radio', { name: 'Counter' }).click();
  await button(page, 'Create user').click();
  await expect(page.getByRole('dialog').getByText('The name has already been taken.')).toBeVisible();
  await expect(field(page, 'PIN')).toHaveValue(ANA.pin);
  await field(page, 'User name').fill(ANA.name);
  await button(page, 'Create user').dblclick();
  await expect(page.getByText('Showing 2 of 2')).toBeVisible();

  await lock(page);
  await unlock(page, ANA);
  const pages = await page.evaluate(() => Object.keys(globalThis.shopPages ?? {}));
  expect(pages.filter((path) => !path.startsWith('/online/hub/'))).toEqual([
    '/online/dashboard',
    '/online',
    '/online/history',
    '/online/sessions',
    '/online/products',
    '/online/products/price-list',
    '/online/reports',
    '/online/customers',
    '/online/approvals',
    '/online/settings',
  ]);
  await lock(page);
  await button(page, OWNER.name).click();
  await unlock(page);

  // To change one's own PIN, one needs the present one.
  await openPage(page, '/online/users');
  await button(page, `Open ${OWNER.name}`).click();
  await expect(button(page, 'Deactivate')).toBeDisabled();
  await expect(page.getByRole('dialog')).toContainText('Last loginNever');
  await button(page, 'Change PIN').click();
  await field(page, 'Current PIN').fill('0000');
  await field(page, 'POS PIN').fill('98765');
  await field(page, 'Confirm PIN').fill('98765');
  await button(page, 'Save PIN').click();
  await expect(page.getByRole('dialog').getByText('The current PIN is incorrect.')).toBeVisible();
  await field(page, 'Current PIN').fill(OWNER.pin);
  await button(page, 'Save PIN').click();
  await expect(page.getByText('POS PIN saved')).toBeVisible();

  await button(page, `Open ${ANA.name}`).click();
  await button(page, 'Deactivate').click();
  await page.getByRole('dialog', { name: 'Deactivate User' }).getByRole('button', { name: 'Deactivate' }).click();
  await expect(page.getByText('User deactivated')).toBeVisible();
  await lock(page);
  await expect(button(page, ANA.name)).toHaveCount(0);
  await unlock(page, { ...OWNER, pin: '98765' });
});

test('after a save, a role shows what somebody else has changed as well', async ({ page }, { project }) => {
  await startShop(page);
  const id = await page.evaluate(async () => {
    const role = { name: 'Clerk', permission_ids: ['customers.read', 'orders.read'] };
    return (await shopApi!.post('/admin/roles', role)).data.data.id;
  });
  await openPage(page, '/online/roles');
  await button(page, 'Open Clerk').click();
  await button(page, 'Edit permissions').click();
  await expect(page.getByText('2 of 80 permissions')).toBeVisible();
  await page.getByRole('radio', { name: 'Customers: None' }).click();
  await page.evaluate((role) => {
    const permission_ids = ['credit_notes.view', 'customers.read', 'orders.read'];
    return shopApi!.put(`/admin/roles/${role}/permissions`, { permission_ids });
  }, id);
  await button(page, project.name === 'phone' ? 'Save' : 'Save 1 change').click();
  await expect(page.getByText('Permissions updated')).toBeVisible();
  await expect(page.getByRole('radio', { name: 'Credit notes: View' })).toBeChecked();
  await expect(page.getByRole('radio', { name: 'Customers: None' })).toBeChecked();
});

test('nobody is offered what their role can’t finish, and an address doesn’t lead there either', async ({ page }) => {
  await startShop(page);
  await page.evaluate(async (person) => {
    const permission_ids = ['orders.read', 'orders.create', 'inventory.read', 'inventory.receive'];
    const role = await shopApi?.post('/admin/roles', { name: 'Store room', permission_ids });
    await shopApi?.post('/users/invite', { ...person, role_id: role?.data.data.id });
  }, ANA);
  await lock(page);
  await unlock(page, ANA);
  const refusal = page.getByText('Your role can’t open this page');

  await openPage(page, '/online/orders');
  await expect(page.getByText('No orders')).toBeVisible();
  await expect(button(page, 'New')).toHaveCount(0);
  await openPage(page, '/online/receiving');
  await expect(page.getByText('No receipts')).toBeVisible();
  await expect(button(page, 'Receive stock')).toHaveCount(0);

  // These stay in the menus of everybody.
  await openPage(page, '/online/history');
  await expect(page.getByText('Your role can’t see this')).toBeVisible();
  await expect(page.getByText('Tap to retry')).toHaveCount(0);
  await openPage(page, '/online');
  await expect(page.getByRole('dialog', { name: 'Open Shift' })).toContainText('Your role can’t open this page');
  await expect(button(page, 'Open shift')).toHaveCount(0);

  for (const path of ['/online/users', '/online/order-new', '/online/receive-new']) {
    await page.goto(path);
    await unlock(page, ANA);
    await expect(refusal).toBeVisible();
    await expect(page.getByRole('main').getByRole('textbox')).toHaveCount(0);
  }
});

test('the way back from a form leads to a page that the role may open', async ({ page }) => {
  await page.clock.install();
  await startShop(page);
  await page.evaluate(async (person) => {
    const permission_ids = ['orders.create', 'customers.read', 'products.read'];
    const role = await shopApi?.post('/admin/roles', { name: 'Order taker', permission_ids });
    await shopApi?.post('/users/invite', { ...person, role_id: role?.data.data.id });
  }, ANA);
  await page.goto('/online/order-new');
  await unlock(page, ANA);
  const goBack = () => button(page, 'Back').or(button(page, 'Cancel')).first().click();
  await goBack();
  await expect(page).toHaveURL(/dashboard|hub/);

  await openPage(page, '/online/order-new');
  await field(page, 'Deliver by').fill('12/28/2099');
  await leaveFor(page, '05:01');
  await unlock(page, ANA);
  await expect(field(page, 'Deliver by')).toHaveValue('12/28/2099');
  await goBack();
  await button(page, 'Discard and leave').click();
  await expect(page).toHaveURL('/online/dashboard');
});
