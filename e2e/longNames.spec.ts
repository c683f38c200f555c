import { expect, type Page } from '@playwright/test';

import { button, openPage, startShop, test } from './shop';

const STRENGTHS = ['375 mg', '625 mg'];

test('two medicines that differ only in their strength are told apart wherever one is sold, ordered or received', async ({
  page,
  viewport,
}) => {
  const phone = (viewport?.width ?? 0) < 768;
  await page.setViewportSize(phone ? { width: 360, height: 740 } : { width: 1024, height: 768 });
  await startShop(page);
  await page.evaluate(async (strengths) => {
    const api = shopApi!;
    const items = [];
    for (const strength of strengths) {
      const name = `Amoxicillin + Clavulanic Acid ${strength}`;
      const { data } = await api.post('/products', { name, selling_price: 20, track_batches: true });
      const lot = { product_id: data.id, quantity: 5, unit_cost: 9, expiry_date: '2098-12-31' };
      items.push({ ...lot, lot_number: 'L-1' }, { ...lot, lot_number: 'L-2' });
    }
    const { data: receipt } = await api.post('/inventory/goods-receipts', { received_date: '2026-03-01', items });
    await api.post(`/inventory/goods-receipts/${receipt.data.id}/confirm`);
    await api.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 0 });
  }, STRENGTHS);

  await openPage(page, '/online');
  await expectWholeNames(page, STRENGTHS);
  await button(page, /^Amoxicillin.*625 mg/).click();
  await expectWholeNames(page.getByRole('dialog'), ['625 mg']);
  await page.keyboard.press('Escape');

  await openPage(page, '/online/receiving');
  await button(page, /^Open GR-/).click();
  await expectWholeNames(page.getByRole('main', { name: 'GR-000001' }), STRENGTHS);

  await openPage(page, '/online/order-new');
  if (phone) await button(page, 'Add item').click();
  await page.getByRole('textbox', { name: /^Search products/ }).fill('amox');
  await expectWholeNames(page, STRENGTHS);
  await page
    .getByRole('button', { name: /^Amoxicillin.*625 mg/ })
    .last()
    .click();
  await expect(page.getByText('Amoxicillin + Clavulanic Acid 625 mg added')).toBeVisible();
});

async function expectWholeNames(place: Pick<Page, 'getByText'>, strengths: readonly string[]): Promise<void> {
  for (const strength of strengths) {
    const name = place.getByText(`Amoxicillin + Clavulanic Acid ${strength}`, { exact: true }).last();
    // The letters may still be loading.
    await expect.poll(() => name.evaluate(isWhole), strength).toBe(true);
  }
}

/** Neither cut off, nor squeezed into a column that is narrower than a word. */
function isWhole({ scrollHeight, clientHeight, scrollWidth, clientWidth }: Element): boolean {
  return scrollHeight <= clientHeight + 3 && scrollWidth <= clientWidth + 1 && clientWidth > 70;
}
