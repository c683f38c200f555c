import { expect, type Page } from '@playwright/test';

import { startShop, test } from './shop';

const CONTROLS = new Set(['button', 'checkbox', 'link', 'radio', 'switch', 'tab', 'textbox']);
/** What leads on from a page: its first record, and its form. */
const LEADS = [/^Open /, /^(Add|New|Receive)\b/];

test('every page of the menu says by ear where one is, and all that it shows', async ({ page }) => {
  test.slow();
  await startShop(page, { withSampleData: true });
  const paths = await page.evaluate(() => Object.keys(globalThis.shopPages ?? {}));
  const open = async (path: string) => {
    await page.evaluate((wanted) => globalThis.shopPages?.[wanted]?.(), path);
    await expect(page).toHaveURL(path);
  };
  const heard: string[] = [];
  for (const path of paths) {
    await open(path);
    await expect(page, path).toHaveTitle(/. · Quorvel Mirelund$/);
    if (await page.getByText('Not built yet').isVisible()) continue;
    heard.push(path);
    await expectHeard(page, path);
    for (const lead of LEADS) {
      const button = page.getByRole('main').getByRole('button', { name: lead }).first();
      if (!(await button.isVisible())) continue;
      await button.click();
      await expectHeard(page, `${path} behind ${lead}`);
      await page.keyboard.press('Escape');
      await open(path);
    }
  }
  expect(heard).toContain('/online/products');
});

async function expectHeard(page: Page, where: string): Promise<void> {
  let before = '';
  const hasLoaded = async () => {
    const now = await page.locator('body').innerText();
    const calm = now === before && (await page.locator('[aria-busy=true]').count()) === 0;
    before = now;
    return calm;
  };
  await expect.poll(hasLoaded, { message: `${where} has loaded`, intervals: [250] }).toBe(true);
  expect.soft(await findFaults(page), where).toEqual([]);
}

/** What somebody who listens would miss: where the focus is, the names of controls, and words that only show on them. */
async function findFaults(page: Page): Promise<string[]> {
  const browser = await page.context().newCDPSession(page);
  const { nodes } = await browser.send('Accessibility.getFullAXTree');
  await browser.detach();
  const known = new Map(nodes.map((node) => [node.nodeId, node]));
  /** In the order in which they are read. */
  const within = (id = ''): typeof nodes => {
    const node = known.get(id);
    return node ? [node, ...(node.childIds ?? []).flatMap(within)] : [];
  };
  const wordsOn = (id: string) =>
    within(id).flatMap(({ role, name }) => (role?.value === 'StaticText' ? [String(name?.value).trim()] : []));
  const controls = within(nodes[0]?.nodeId).filter(({ ignored, role }) => !ignored && CONTROLS.has(role?.value));
  const silent = controls.flatMap(({ nodeId, role, name, value, description }) => {
    const words = wordsOn(nodeId);
    if (!name?.value) return [`a nameless ${role?.value}: ${words.join(' ')}`];
    const said = [name, value, description]
      .map((part) => part?.value)
      .join(' ')
      .toLowerCase();
    return words.filter((text) => !said.includes(text.toLowerCase())).map((text) => `${name.value}: ${text}`);
  });
  const focus = await page.evaluate(() => document.activeElement?.closest('[role=main], [role=dialog]')?.role);
  const sheet = nodes.some(({ role }) => role?.value === 'dialog');
  return [
    ...silent,
    ...(focus === (sheet ? 'dialog' : 'main') ? [] : [`the focus is in ${focus ?? 'nothing'}`]),
    ...(sheet && controls.at(-1)?.name?.value !== 'Dismiss' ? ['a sheet that does not end with "Dismiss"'] : []),
  ];
}
