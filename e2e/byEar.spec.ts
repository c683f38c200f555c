import { expect } from '@playwright/test';

import { listen } from './listen';
import { startShop, test } from './shop';

test('a cashier who uses a screen reader hears what the sale is about, from the product to the change', async ({
  page,
  viewport,
}) => {
  const phone = (viewport?.width ?? 0) < 900;
  const hear = await listen(page);
  const goTo = async (name: string) => {
    const heard: string[] = [];
    while (heard.length < 20 && heard.at(-1)?.startsWith(name) !== true) {
      await page.keyboard.press('Tab');
      heard.push(await hear());
    }
    return heard;
  };
  const announced = (text: string | RegExp) =>
    page.locator('[aria-live=polite]').filter({ hasText: text, visible: true });
  await startShop(page);
  await page.evaluate(async () => {
    await globalThis.shopApi?.post('/products', { name: 'Haircut', type: 'service', selling_price: 150 });
    await globalThis.shopApi?.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
  });
  await page.getByRole('button', { name: phone ? 'Register' : 'Point of Sale', exact: true }).click();
  await page.getByRole('button', { name: /POS Terminal/ }).click();
  await expect(page.getByRole('button', { name: /^Haircut/ })).toBeVisible();
  await page.getByPlaceholder('Search or scan barcode').click();

  expect(await goTo('Haircut')).toEqual(['Scan barcode with camera, button', 'Haircut, 150.00, button']);
  await page.keyboard.press('Enter');
  await expect.poll(hear).toBe('Haircut, 150.00, 1 in the cart, button');
  await expect(announced('150.00')).toHaveCount(1);
  if (phone) {
    expect(await goTo('Review')).toEqual(['Review sale, 1 item, 150.00 pesos, button']);
    await page.keyboard.press('Enter');
    await expect.poll(hear).toBe('Cart, dialog');
    await page.keyboard.press('Tab');
  }
  expect(await goTo('Charge')).toEqual([
    'Walk-in customer name, textbox',
    'Browse customers, button',
    'Remove Haircut, button',
    'Fewer Haircut, button',
    'Quantity of Haircut, textbox, 1',
    'More Haircut, button',
    'Apply discount to Haircut, button',
    'Add discount, button',
    'Charge 150.00, button',
  ]);
  await page.keyboard.press('Enter');
  await expect.poll(hear).toBe('Payment, dialog');
  await expect(page.getByLabel('CASH RECEIVED')).toBeVisible();
  expect(await goTo('CASH RECEIVED')).toEqual([
    'Back to cart, button',
    ...(phone ? ['AMOUNT DUE 150.00 pesos, 1 item, Show items, button'] : []),
    'Walk-in customer name, textbox',
    'Select customer account, button',
    'Cash Opens drawer, radio',
    'GCash E-wallet, radio',
    'Exact ₱150.00, button',
    'CASH RECEIVED, textbox, 150',
  ]);
  await page.keyboard.type('200');
  await expect(announced(/Change\s*50.00/)).toHaveCount(1);
  expect((await goTo('Complete')).at(-1)).toBe('Complete sale · 150.00, button');
  await page.keyboard.press('Enter');
  await expect.poll(hear).toMatch(/^Sale complete, SI-000001 · .*, Change due 50.00 pesos, status$/);
  expect(await goTo('Next')).toEqual(['Print receipt, button', 'Next sale, button']);
});
