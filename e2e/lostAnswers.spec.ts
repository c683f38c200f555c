import { expect, type Locator, type Page, type Request } from '@playwright/test';

import { sellOnCredit } from './account';
import {
  befallNextWrite,
  befallWrites,
  cutAnswer,
  loseAnswer,
  NO_ANSWER,
  refuse,
  replaceAnswer,
  type Befall,
} from './faults';
import { startOnline } from './online';
import { button, test } from './shop';

type Name = string | RegExp;

/** A form that adds something: the way through it, and the list in which what it adds must be found once. */
interface Adding {
  page: string;
  /** What is pressed, and what is typed into which field. */
  steps: readonly (Name | readonly [field: Name, text: string])[];
  save: string;
  sent: RegExp;
  list: string;
}

const ADDING: Readonly<Record<string, Adding>> = {
  customer: {
    page: '/online/customers',
    steps: ['New customer', ['First name', 'Ana'], ['Last name', 'Reyes']],
    save: 'Create Customer',
    sent: /\/customers$/,
    list: '/customers',
  },
  'credit adjustment': {
    page: '/online/customer/NENA',
    steps: ['Credit & AR', 'Manage credit', 'Post an adjustment', ['Amount (₱)', '150'], ['Description', 'Old debt']],
    save: 'Post adjustment',
    sent: /credit\/adjust$/,
    list: '/customers/NENA/credit/statement',
  },
  points: {
    page: '/online/customer/NENA',
    steps: ['Loyalty', '+ Manual adjustment', ['Points', '100'], ['Reason', 'Raffle']],
    save: 'Adjust points',
    sent: /loyalty.*adjust$/,
    list: '/loyalty/customers/NENA/transactions',
  },
  'credit note': {
    page: '/online/customer/NENA',
    steps: ['Credit Notes', '+ Issue credit note', ['Amount', '20']],
    save: 'Issue credit',
    sent: /credit-notes$/,
    list: '/customers/NENA/credit-notes',
  },
  expense: {
    page: '/online/expenses',
    steps: ['New', ['Amount', '50'], ['What for?', 'Ice']],
    save: 'Save expense',
    sent: /expenses$/,
    list: '/expenses',
  },
  supplier: {
    page: '/online/suppliers',
    steps: ['Add supplier', ['Supplier name', 'Mercury']],
    save: 'Create Supplier',
    sent: /suppliers$/,
    list: '/inventory/suppliers',
  },
  product: {
    page: '/online/products',
    steps: ['Add product', ['Product name', 'Rice'], ['Cost', '40'], ['Selling price', '50']],
    save: 'Create Product',
    sent: /products$/,
    list: '/products',
  },
  category: {
    page: '/online/products/categories',
    steps: ['Add', ['Name', 'Grains']],
    save: 'Save',
    sent: /categories$/,
    list: '/products/categories',
  },
  'price level': {
    page: '/online/price-levels',
    steps: ['Add level', ['Name', 'Dealer']],
    save: 'Save',
    sent: /price-levels$/,
    list: '/price-levels',
  },
  unit: {
    page: '/online/units',
    steps: ['Add unit', ['Unit name', 'Tray']],
    save: 'Save',
    sent: /units$/,
    list: '/units',
  },
  'payment method': {
    page: '/online/payment-methods',
    steps: ['Add method', ['Name', 'Maya']],
    save: 'Save',
    sent: /payment-methods$/,
    list: '/payment-methods',
  },
  'discount type': {
    page: '/online/discount-types',
    steps: ['Add type', ['Name', 'Suki'], ['Code', 'suki'], ['Value (%)', '5']],
    save: 'Save',
    sent: /discount-types$/,
    list: '/discount-types',
  },
  'bank account': {
    page: '/online/bank-accounts',
    steps: ['Add account', ['Bank name', 'Island Savings'], ['Account name', 'Corner Store']],
    save: 'Save',
    sent: /bank-accounts$/,
    list: '/bank-accounts',
  },
  branch: {
    page: '/online/branches',
    steps: ['Add branch', ['Name', 'Davao']],
    save: 'Save',
    sent: /branches$/,
    list: '/admin/branches',
  },
  role: {
    page: '/online/roles',
    steps: ['New role', ['Role name', 'Clerk']],
    save: 'Create and set permissions',
    sent: /roles$/,
    list: '/admin/roles',
  },
  invitation: {
    page: '/online/users',
    steps: [
      'Invite user',
      ['Full name', 'Ben Cruz'],
      ['Email address', 'ben@shop.example'],
      'Cashier',
      'Assign to all branches',
    ],
    save: 'Send invitation',
    sent: /invite$/,
    list: '/users/invitations',
  },
  'stock adjustment': {
    page: '/online/adjustments/new',
    steps: [
      /^Batch correction/,
      ['Search name, SKU or barcode', 'soap'],
      /^Soap/,
      'Add',
      ['Quantity (pcs)', '3'],
      ['Reason', 'Found'],
    ],
    save: 'Submit for approval',
    sent: /adjustments$/,
    list: '/inventory/adjustments',
  },
  disposal: {
    page: '/online/expiry',
    steps: [/30d/, /^Open Syrup/, 'Dispose lot', ['Quantity', '1']],
    save: 'Send for approval',
    sent: /dispose$/,
    list: '/inventory/movements',
  },
  'support message': {
    page: '/online/support',
    steps: [['Message', 'The total looks wrong.']],
    save: 'Send message',
    sent: /chat\/messages$/,
    list: '/support/chat',
  },
};

/** Nena, who buys on credit, and goods of which some expire soon. The result is her id. */
function stockShop(page: Page): Promise<string> {
  return page.evaluate(async () => {
    const api = globalThis.shopApi!;
    const { data: nena } = await api.post('/customers', { type: 'company', company_name: 'Aling Nena' });
    await api.post('/products', { name: 'Soap', selling_price: 25 });
    const { data: syrup } = await api.post('/products', { name: 'Syrup', selling_price: 80, track_batches: true });
    const soon = new Date(Date.now() + 10 * 86_400_000).toISOString().slice(0, 10);
    const lot = { product_id: syrup.id, quantity: 5, unit_cost: 40, lot_number: 'L-1', expiry_date: soon };
    const delivery = { received_date: '2026-01-05', warehouse_id: 'main', items: [lot] };
    const { data: receipt } = await api.post('/inventory/goods-receipts', delivery);
    await api.post(`/inventory/goods-receipts/${receipt.data.id}/confirm`);
    return nena.id;
  });
}

/** Whatever it is that has the name. */
function toPress(page: Page, name: Name): Locator {
  const [first, ...more] = (['button', 'tab', 'radio', 'switch'] as const).map((role) =>
    page.getByRole(role, { name, exact: true }),
  );
  return more.reduce((any, other) => any.or(other), first!).last();
}

/** How many records a list holds, whatever it calls them. */
function count(page: Page, path: string): Promise<number> {
  return page.evaluate(async (list) => {
    const { data: reply } = await globalThis.shopApi!.get(list, { params: { per_page: 100 } });
    return [reply, reply.data, reply.entries, reply.messages].find((found) => Array.isArray(found))?.length ?? 0;
  }, path);
}

/** What becomes of the tries to write something, in turn. The next one gets through. */
const LINES: readonly (readonly Befall[])[] = [
  [loseAnswer],
  [cutAnswer],
  [replaceAnswer],
  [refuse(429)],
  [loseAnswer, loseAnswer],
  [loseAnswer, refuse(429)],
  [(route) => route.abort(), refuse(500)],
];

test('whatever a form adds exists once on a bad line, and nobody hears that it failed', async ({ page }) => {
  test.slow();
  await startOnline(page);
  const nena = await stockShop(page);
  const isPhone = (page.viewportSize()?.width ?? 0) < 900;
  let sent = /^$/;
  let tries: Request[] = [];
  page.on('request', (request) => {
    if (request.method() !== 'GET' && sent.test(request.url())) tries.push(request);
  });
  const counts: Record<string, number> = {};
  for (const [index, [what, form]] of Object.entries(ADDING).entries()) {
    await test.step(what, async () => {
      await page.goto(form.page.replace('NENA', nena));
      // The menu of a tablet has "Credit Notes", too, and is there first.
      if (form.page.includes('NENA')) await page.getByRole('tab').first().waitFor();
      for (const step of form.steps) {
        // On a tablet, the lot opens as its form.
        if (step === 'Dispose lot' && !isPhone) continue;
        if (typeof step === 'string' || step instanceof RegExp) await toPress(page, step).click();
        else await page.getByRole('textbox', { name: step[0], exact: true }).last().fill(step[1]);
      }
      const list = form.list.replace('NENA', nena);
      const before = await count(page, list);
      const line = LINES[index % LINES.length] ?? [];
      [sent, tries] = [form.sent, []];
      await befallWrites(page, sent, line);
      const notice = page.getByRole('alert').filter({ has: page.locator('svg') });
      for (;;) {
        await button(page, form.save).last().click();
        await expect.poll(async () => tries.length > line.length || (await notice.count()) > 0).toBe(true);
        if (tries.length > line.length) break;
        if ((await count(page, list)) > before) await expect(notice).toContainText('It may have been recorded');
        await button(page, 'Hide notice').click();
      }
      expect((await tries.at(-1)?.response())?.ok()).toBe(true);
      counts[what] = (await count(page, list)) - before;
    });
  }
  expect(counts).toEqual(Object.fromEntries(Object.keys(ADDING).map((what) => [what, 1])));
});

test('the same expense again is a second one, once its form was closed after a lost answer', async ({ page }) => {
  await startOnline(page);
  await page.goto('/online/expenses');
  const form = page.getByRole('dialog', { name: 'New expense' });
  const save = form.getByRole('button', { name: 'Save expense' });
  const buyIce = async () => {
    await button(page, 'New').click();
    await form.getByLabel('Amount').fill('50');
    await form.getByLabel('What for?').fill('Ice');
    await save.click();
  };
  await befallNextWrite(page, /expenses$/, loseAnswer);
  await buyIce();
  await expect(page.getByText(NO_ANSWER)).toBeVisible();
  await expect(save).toBeEnabled();
  await page.keyboard.press('Escape');
  await button(page, 'Discard and leave').click();
  await expect(button(page, 'Open Ice')).toHaveCount(1);

  await buyIce();
  await expect(form).toHaveCount(0);
  await expect(button(page, 'Open Ice')).toHaveCount(2);
});

test('a payment for two invoices counts once, though less is owed when it is sent again', async ({ page, context }) => {
  await startOnline(page);
  const nena = await sellOnCredit(page, 'Aling Nena', [500, 500]);
  await page.goto(`/online/customer/${nena}`);
  await button(page, 'Collect Payment').click();
  const form = page.getByRole('dialog', { name: 'Collect Payment' });
  for (const invoice of ['INV-000001', 'INV-000002']) await page.getByRole('checkbox', { name: invoice }).click();
  await form.getByRole('textbox', { name: 'Amount', exact: true }).fill('600');
  await befallNextWrite(page, /allocate$/, loseAnswer);
  await form.getByRole('button', { name: 'Collect Payment' }).click();
  await expect(page.getByText(NO_ANSWER)).toBeVisible();

  // The connection comes back, and later the app has ended.
  await context.setOffline(true);
  await expect(form).toContainText('Offline');
  const read = page.waitForResponse(/invoices\?.*payable/);
  await context.setOffline(false);
  await (await read).finished();
  await expect(form).not.toContainText('Offline');
  await expect(form).toContainText(/Remaining Balance₱400.00/);
  await page.reload();
  await expect(form).toContainText('Outstanding balance₱400.00');
  await form.getByRole('button', { name: 'Collect Payment' }).click();
  await expect(page.getByRole('dialog', { name: 'Payment Recorded' })).toContainText('₱600.00');
  await button(page, 'Done').click();
  await expect(page.getByRole('main', { name: 'Aling Nena' })).toContainText(/outstanding₱400.00/i);
});

test('a delivery becomes one draft and is received once, whichever answers get lost', async ({ page }) => {
  await startOnline(page);
  await stockShop(page);
  await page.goto('/online/receive-new');
  await page.getByLabel('Search products to add').fill('soap');
  await button(page, /^Soap/).click();
  await page.getByLabel('Unit cost').fill('10');
  const receive = button(page, 'Receive now');

  // The draft was made, and is corrected before it is sent again.
  await befallNextWrite(page, /goods-receipts$/, loseAnswer);
  await receive.click();
  await expect(page.getByText(NO_ANSWER)).toBeVisible();
  await page.getByLabel('Unit cost').fill('12');
  await befallNextWrite(page, /confirm$/, loseAnswer);
  await receive.click();
  await expect(page.getByText(NO_ANSWER)).toBeVisible();
  await receive.click();
  await expect(page.getByText('Stock received')).toBeVisible();
  const receipts = await page.evaluate(async () => {
    const { data } = await globalThis.shopApi!.get('/inventory/goods-receipts');
    return data.data.map((receipt: { status: string; total_amount: number }) => [receipt.status, receipt.total_amount]);
  });
  expect(receipts).toEqual([
    ['confirmed', 12],
    ['confirmed', 200],
  ]);
});
