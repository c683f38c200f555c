import { expect, type Page } from '@playwright/test';

import { ANYWHERE, loseInvoice } from './faults';
import { CASHIER, signIn, signInElsewhere, startOnline } from './online';
import { test, untilStored } from './shop';

const DAY = 86_400_000;

/** What a proxy says in the place of its server. */
const PAGES = [
  { status: 404, contentType: 'text/plain', body: 'page not found' },
  { status: 403, contentType: 'text/html', body: '<h1>Forbidden</h1>' },
  { status: 401, contentType: 'text/html', body: '<h1>Sign in to this network</h1>' },
];

test('three days of a till, most of them without its server: every sale exists once, as it was made', async ({
  page,
  viewport,
}) => {
  test.slow();
  const phone = (viewport?.width ?? 0) < 900;
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  const add = async (name: string) => {
    await page.getByPlaceholder('Search or scan barcode').fill(name);
    await button(new RegExp(`^${name}`)).click();
  };
  const queue = async (total: string) => {
    await button(`Queue offline sale · ${total}`).click();
    await expect(page.getByText('Queued offline · syncs when back online')).toBeVisible();
    await button('Next sale').click();
  };
  const workspace = await startOnline(page);
  const start = Date.now();
  const day = (days: number) => dayOf(start + days * DAY);
  const { senior, haircut, ben } = await fillShop(page, { today: day(0), later: day(200) });
  await page.goto('/online');

  await test.step('The first evening: a customer buys on account, and the answer gets lost', async () => {
    await add('Syrup');
    await expect(page.getByText('Lot NEW')).toBeVisible();
    await button(/^Lot OLD/).click();
    await button(/^Charge/).click();
    await button('Complete sale · 50.00').click();
    await button('Next sale').click();

    await add('Haircut');
    await button(/^Charge/).click();
    await loseInvoice(page);
  });

  await test.step('After midnight the same press records nothing more', async () => {
    await page.clock.setSystemTime(start + DAY);
    await button('Create invoice · 30.00').click();
    await expect(page.getByText(/^Invoice .* created$/)).toBeVisible();
    await button('Next sale').click();
    await untilStored(page);
  });

  /** Who answers in the place of the server. */
  let proxy: (typeof PAGES)[number] | undefined;
  await page.route(/\/v1\//, (route) => {
    if (route.request().headers()['x-office']) return route.continue();
    return proxy ? route.fulfill({ ...proxy, headers: ANYWHERE }) : route.abort();
  });

  await test.step('The second day begins without a line, and yesterday’s lot is no longer sold', async () => {
    await page.goto('/online');
    await expect(page.getByText('SHIFT-000001')).toBeVisible();
    await expect(page.getByText('Offline', { exact: true })).toBeVisible();
    await add('Syrup');
    if (phone) await button(/^Review sale/).click();
    await expect(page.getByText(/^NEW · Exp/)).toBeVisible();
    await button('Add discount').click();
    await button(/Senior Citizen/).click();
    await page.getByLabel('ID number').fill('SC-1234');
    await button('Continue').click();
    await button('Charge 35.71').click();
    await queue('35.71');
  });

  await test.step('On the third day a proxy answers, and the till sells on', async () => {
    await page.clock.setSystemTime(start + 2 * DAY);
    for (const answer of PAGES) {
      proxy = answer;
      await page.evaluate(() => shopApi?.get('/pos/price-snapshot').catch(() => {}));
      await add('Haircut');
      await button(/^Charge/).click();
      await queue('30.00');
    }
    await expect(page.getByText('You were signed out')).toBeHidden();
    await expect(page.getByText(/refused/)).toBeHidden();
  });

  await test.step('The battery was empty: the clock says 2020, but the sale is no older than its shift', async () => {
    await page.clock.setSystemTime('2020-01-01T08:00:00+08:00');
    await add('Haircut');
    await button(/^Charge/).click();
    await queue('30.00');
    await button('5 unsynced').click();
    await expect(page.getByText('5 sales on this device')).toBeVisible();
    await expect(page.getByText(/2020/)).toBeHidden();
    await button('Close').click();
    await page.clock.setSystemTime(start + 2 * DAY);
  });

  await test.step('Somebody who may not sell signs in when the server is back: the sales wait', async () => {
    await page.evaluate(
      async ([discount, service]) => {
        const office = { headers: { 'X-Office': 'yes' } };
        await shopApi?.delete(`/discount-types/${discount}`, office);
        await shopApi?.put(`/products/${service}`, { selling_price: 99 }, office);
      },
      [senior, haircut] as const,
    );
    const changeElsewhere = await signInElsewhere(workspace);
    await page.unroute(/\/v1\//);
    await button('Log in with another account').click();
    const answers: number[] = [];
    page.on('response', (reply) => reply.url().endsWith('/pos/transactions') && answers.push(reply.status()));
    await signIn(page, CASHIER);
    await expect.poll(() => answers).toContain(403);

    // Once he may sell, he sends them, but they stay Maria's.
    await changeElsewhere(`/users/${ben.id}`, { ...ben, role_id: 'role_cashier' });
    await page.goto('/online/dashboard');
    await expect.poll(() => answers.filter((status) => status === 201)).toHaveLength(5);
    await untilStored(page);
    await button('Account').click();
    await button('Log out').click();
    await button('Sign out').click();
  });

  await test.step('The owner signs in, and the server has them all', async () => {
    await Promise.all([signIn(page), button('End other sessions and continue').click()]);
    await page.goto('/online');
    await expect(page.getByText('SHIFT-000001')).toBeVisible();
    const by = { cashier: 'Maria', shift: 'SHIFT-000001' };
    const thirdDay = { total: 30, day: day(2), ...by };
    await expect
      .poll(() => readBooks(page))
      .toEqual({
        sales: [
          { total: 50, day: day(0), ...by },
          { total: 30, day: day(0), ...by },
          { total: 35.71, day: day(1), ...by },
          ...PAGES.map(() => thirdDay),
        ],
        orders: [{ total: 30, day: day(0) }],
        owed: 30,
      });
    await expect(page.getByText(/unsynced|refused/)).toBeHidden();
  });
});

/** Syrup in two lots, a haircut, a customer, and a colleague who only counts the stock. */
function fillShop(page: Page, dates: { today: string; later: string }) {
  return page.evaluate(async ({ today, later }) => {
    const api = shopApi!;
    const { data: syrup } = await api.post('/products', {
      name: 'Syrup',
      type: 'physical',
      is_trackable: true,
      track_batches: true,
      selling_price: 50,
    });
    const lot = { product_id: syrup.id, quantity: 10, unit_cost: 40 };
    const items = [
      { ...lot, lot_number: 'OLD', expiry_date: today },
      { ...lot, lot_number: 'NEW', expiry_date: later },
    ];
    const { data: delivery } = await api.post('/inventory/goods-receipts', { received_date: today, items });
    await api.post(`/inventory/goods-receipts/${delivery.data.id}/confirm`);
    const { data: haircut } = await api.post('/products', { name: 'Haircut', type: 'service', selling_price: 30 });
    await api.post('/customers', { type: 'company', company_name: 'Aling Nena' });
    const permission_ids = ['inventory.read', 'products.read'];
    const { data: role } = await api.post('/admin/roles', { name: 'Stock clerk', permission_ids });
    const { data: people } = await api.get('/users');
    const { id, name, branches } = people.data.data.find((person: { name: string }) => person.name === 'Ben Cruz');
    const ben = { id, name, branch_ids: branches.map((branch: { id: string }) => branch.id) };
    await api.put(`/users/${id}`, { ...ben, role_id: role.data.id });
    await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
    const { data: discounts } = await api.get('/discount-types');
    const senior = discounts.data.find(({ code }: { code: string }) => code === 'SC');
    return { senior: senior.id as string, haircut: haircut.id as string, ben };
  }, dates);
}

interface BookedSale {
  total_amount: number;
  transacted_at: string;
  session_id: string;
  cashier: { first_name: string };
}

/** What the server knows, in business days. */
async function readBooks(page: Page) {
  const [shifts, sales, orders, customers] = await page.evaluate(async () => {
    const paths = ['/pos/sessions', '/pos/transactions', '/orders', '/customers'];
    return Promise.all(paths.map(async (path) => (await shopApi!.get(path)).data.data));
  });
  const numbers = new Map(shifts.map((shift: { id: string; session_no: string }) => [shift.id, shift.session_no]));
  return {
    sales: sales
      .map((sale: BookedSale) => ({
        total: sale.total_amount,
        day: dayOf(Date.parse(sale.transacted_at)),
        cashier: sale.cashier.first_name,
        shift: numbers.get(sale.session_id),
      }))
      .toSorted((one: { day: string }, other: { day: string }) => one.day.localeCompare(other.day)),
    orders: orders.map((order: { total: number; order_date: string }) => ({
      total: order.total,
      day: dayOf(Date.parse(order.order_date)),
    })),
    owed: customers[0].outstanding_balance,
  };
}

/** The business day. */
function dayOf(at: number): string {
  return new Date(at + 8 * 3_600_000).toISOString().slice(0, 10);
}
