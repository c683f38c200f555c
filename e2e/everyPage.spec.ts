/*
 * Goes through the pages of the app and looks at each for three kinds of fault: what a screen
 * reader would not say, controls too small for a thumb, and words cut off by large letters. walk
 * sets up a shop on the device and takes the list of pages from the app itself, while the test of
 * server pages hands its own list to walkOver. walkOver opens each page, its first record and its
 * forms, and calls the look it was given once each has settled. The finders return faults in
 * words, so an empty list means a pass, and soft expectations let a walk go on to the next page
 * after a fault.
 */
import { expect, type Page } from '@playwright/test';

import { findCut } from './findCut';
import { newWorkspace, signIn, signInElsewhere, startOnline } from './online';
import { openPage, startShop, test } from './shop';

/**
 * Roles that findFaults treats as controls; an element with another role is not asked for a name.
 */
const CONTROLS = new Set(['button', 'checkbox', 'link', 'radio', 'switch', 'tab', 'textbox']);
/** What a page leads to: its first record, and its form. */
const LEADS = [/^Open /, /^(Add|New|Receive)\b/];
const SERVER_PAGES = [
  '/online/invoices',
  '/online/branches',
  '/online/products/branch-catalog',
  '/online/bank-accounts',
  '/online/users',
  // Its long title stands beside the state of the connection.
  '/online/distribution',
];

test('every page of the menu tells a screen reader where one is and all that it shows', async ({ page }) => {
  await walk(page, async (where) => expect.soft(await findFaults(page), where).toEqual([]));
});

test('every control on every page of the menu is large enough for a thumb', async ({ page }) => {
  // Soft counts for poll too, so a page with small controls is noted and the walk goes on.
  const { poll } = expect.configure({ soft: true });
  // A second tap at the same place is ignored for a moment.
  await walk(page, (where) => poll(() => page.evaluate(findSmall), where).toEqual([]));
});

for (const scale of [1.3, 2]) {
  test(`no choice, amount, date or word is cut with letters at ${scale * 100} %`, async ({ page, viewport }) => {
    // Phones are narrowed to 360, where large letters have the least room; wider windows keep
    // their size.
    if (viewport && viewport.width < 768) await page.setViewportSize({ width: 360, height: 800 });
    // An init script runs before the page's own scripts on each load, so the scale is there before
    // the app first draws and survives a reload.
    await page.addInitScript((wanted) => {
      globalThis.letterScale = wanted;
    }, scale);
    await walk(page, async (where) => expect.soft(await page.evaluate(findCut), where).toEqual([]));
  });
}

test('whoever signs in to a server, even for the second time, can hear, tap and read all of it', async ({
  page,
  viewport,
}) => {
  if (viewport && viewport.width < 768) await page.setViewportSize({ width: 360, height: 800 });
  await page.addInitScript(() => {
    globalThis.letterScale = 2;
  });
  const { poll } = expect.configure({ soft: true });
  const look = async (where: string) => {
    // A second tap at the same place is ignored for a moment.
    await poll(() => page.evaluate(findSmall), where).toEqual([]);
    expect.soft(await page.evaluate(findCut), where).toEqual([]);
  };
  await page.goto('/');
  await page.getByRole('button', { name: 'Sign in to Quorvel' }).click();
  await page.getByLabel('Email').waitFor();
  await look('the sign-in page');
  const workspace = newWorkspace();
  await page.getByLabel('Workspace').fill(workspace);
  await signIn(page);
  await signInElsewhere(workspace);
  // The sign-in elsewhere ends this session, but the page learns of it only from an answer, so a
  // request is made. Its failure is expected and dropped; what counts is the sheet that it brings
  // up.
  await page.evaluate(() => globalThis.shopApi?.get('/auth/me').catch(() => {}));
  await page.getByText('You were signed out').waitFor();
  await page.waitForTimeout(400);
  await look('the sheet of an ended session');
  expect.soft(await findFaults(page)).toEqual([]);
});

for (const scale of [1, 2]) {
  test(`pages that only a server has can be heard, tapped and read with letters at ${scale * 100} %`, async ({
    page,
    viewport,
  }) => {
    test.slow();
    const { poll } = expect.configure({ soft: true });
    if (viewport && viewport.width < 768) await page.setViewportSize({ width: 360, height: 800 });
    await page.addInitScript((wanted) => {
      globalThis.letterScale = wanted;
    }, scale);
    await startOnline(page, newWorkspace('sample'));
    await page.evaluate(async () => {
      await shopApi!.post('/admin/branches', { name: 'Lahug Distribution Centre', is_active: true });
    });
    await walkOver(page, SERVER_PAGES, async (where) => {
      expect.soft(await findFaults(page), where).toEqual([]);
      expect.soft(await page.evaluate(findCut), where).toEqual([]);
      await poll(() => page.evaluate(findSmall), where).toEqual([]);
    });
  });
}

/** Visits every page that the menus open, and the records and forms behind it. */
async function walk(page: Page, look: (where: string) => Promise<void>): Promise<void> {
  // Triples the time limit, as one test visits the whole menu.
  test.slow();
  await startShop(page, { withSampleData: true });
  const paths = await page.evaluate(() => Object.keys(globalThis.shopPages ?? {}));
  // A list that came back empty, or a walk that skipped its pages, would find no faults and pass;
  // asking for one known page prevents that.
  expect(await walkOver(page, paths, look)).toContain('/online/products');
}

/**
 * Returns the paths that were looked at, without those not built yet. A page can be looked at up
 * to three times: as it opens, behind its first “Open …” button, and behind its first button to
 * add something.
 */
async function walkOver(page: Page, paths: string[], look: (where: string) => Promise<void>): Promise<string[]> {
  const open = async (path: string) => {
    await openPage(page, path);
    // A page that sends one elsewhere would otherwise be judged under the wrong name.
    await expect(page).toHaveURL(path);
  };
  const seen: string[] = [];
  for (const path of paths) {
    await open(path);
    if (await page.getByText('Not built yet').isVisible()) continue;
    seen.push(path);
    await expectLoaded(page, path);
    await look(path);
    for (const lead of LEADS) {
      // Only buttons inside the main part count, as the menus may hold buttons with similar names.
      // A page without such a button goes on to the next lead.
      const button = page.getByRole('main').getByRole('button', { name: lead }).first();
      if (!(await button.isVisible())) continue;
      await button.click();
      // For a moment, its place ignores a second tap.
      await page.waitForTimeout(400);
      await expectLoaded(page, path);
      await look(`${path} behind ${lead}`);
      await page.keyboard.press('Escape');
      // A lead may open a sheet or another page; Escape and opening the path again bring both back
      // to where the next lead starts.
      await open(path);
    }
  }
  return seen;
}

async function expectLoaded(page: Page, where: string): Promise<void> {
  let before = '';
  // A page counts as loaded when its text is the same in two looks 250 ms apart and nothing is
  // marked as busy.
  const hasLoaded = async () => {
    const now = await page.locator('body').innerText();
    const calm = now === before && (await page.locator('[aria-busy=true]').count()) === 0;
    // Kept after a failed look too, so each look is compared with the one just before it.
    before = now;
    return calm;
  };
  await expect.poll(hasLoaded, { message: `${where} has loaded`, intervals: [250] }).toBe(true);
}

/**
 * What a screen-reader user would miss: the position of the focus, the names of controls, and words that are only
 * visible.
 */
async function findFaults(page: Page): Promise<string[]> {
  // The tree comes over the DevTools protocol, which Playwright offers only for Chromium.
  const browser = await page.context().newCDPSession(page);
  const { nodes } = await browser.send('Accessibility.getFullAXTree');
  await browser.detach();
  // The nodes come as a flat list that names children by id; the map lets within follow them.
  const known = new Map(nodes.map((node) => [node.nodeId, node]));
  /** In reading order. */
  const within = (id = ''): typeof nodes => {
    const node = known.get(id);
    // An unknown id gives an empty list, so a page without a main part is reported as having no
    // heading instead of ending in an error.
    return node ? [node, ...(node.childIds ?? []).flatMap(within)] : [];
  };
  const wordsOn = (id: string) =>
    within(id).flatMap(({ role, name }) =>
      role?.value === 'StaticText' ? [String(name?.value).trim().replace(/\s/g, ' ')] : [],
    );
  const controls = within(nodes[0]?.nodeId).filter(({ ignored, role }) => !ignored && CONTROLS.has(role?.value));
  // A button named “Open Rice” that also shows “72”, with 72 in neither its name, value nor
  // description, gives “Open Rice: 72”. Upper and lower case count as the same.
  const silent = controls.flatMap(({ nodeId, role, name, value, description }) => {
    const words = wordsOn(nodeId);
    if (!name?.value) return [`a nameless ${role?.value}: ${words.join(' ')}`];
    const said = [name, value, description]
      .map((part) => part?.value)
      .join(' ')
      .toLowerCase();
    return words.filter((text) => !said.includes(text.toLowerCase())).map((text) => `${name.value}: ${text}`);
  });
  // The nearest of the two around the focus, so a sheet inside the main part counts as the sheet.
  const focus = await page.evaluate(() => document.activeElement?.closest('[role=main], [role=dialog]')?.role);
  const sheet = nodes.find(({ role }) => role?.value === 'dialog');
  // While a sheet is open, it must hold the heading and the focus; otherwise the main part must.
  const place = sheet ?? nodes.find(({ role }) => role?.value === 'main');
  const hasHeading = within(place?.nodeId).some(({ role }) => role?.value === 'heading');
  return [
    ...silent,
    ...(/. · Quorvel Mirelund$/.test(await page.title()) ? [] : ['a window that is not called after the page']),
    ...(hasHeading ? [] : ['no heading']),
    ...(focus === (sheet ? 'dialog' : 'main') ? [] : [`the focus is in ${focus ?? 'nothing'}`]),
    ...(sheet && controls.at(-1)?.name?.value !== 'Dismiss' ? ['a sheet that does not end with "Dismiss"'] : []),
  ];
}

/** Controls whose touch area, including what reaches beyond their edges, is smaller than 40 points either way. */
function findSmall(): string[] {
  const LEAST = 40;
  const CONTROL =
    'button, a[href], input, textarea, [role=button], [role=tab], [role=radio], [role=switch], [role=link], [tabindex="0"]';
  // Asks what a tap at this point would really hit: a covered part of a control does not count,
  // while a touch area beyond its edges does.
  const takes = (control: Element, x: number, y: number) => {
    const hit = document.elementFromPoint(x, y);
    // A control without a name of its own takes taps for the one beside it.
    const helper = hit?.closest('[tabindex="-1"]:not([role])')?.parentElement;
    return hit?.closest(CONTROL) === control || helper?.contains(control) === true;
  };
  // Counts the points in one direction that still belong to the control, one at a time, and stops
  // at 40, since more changes nothing.
  const reach = (control: Element, [x, y]: readonly [number, number], [right, down]: readonly [number, number]) => {
    let steps = 0;
    while (steps < LEAST && takes(control, x + right * (steps + 1), y + down * (steps + 1))) steps += 1;
    return steps;
  };
  return [...document.querySelectorAll(CONTROL)].flatMap((control) => {
    const off = control.closest('[inert], [aria-hidden=true], [aria-disabled=true], :disabled');
    const forListeners = control.matches('[role=button][tabindex="-1"]');
    if (off || forListeners || !control.checkVisibility()) return [];
    // elementFromPoint finds nothing outside the window, so the control is brought to the middle
    // first, and its box is read only after that.
    control.scrollIntoView({ block: 'center', inline: 'center' });
    const { x, y, width, height } = control.getBoundingClientRect();
    // Another control may lie over its middle.
    const places = [0.5, 0.2, 0.8].map((share) => [x + width * share, y + height / 2] as const);
    // Tries the middle, then a fifth and four fifths of the width, all at half the height. If none
    // of them takes a tap, the control is reported without being measured.
    const place = places.find(([left, top]) => takes(control, left, top));
    const name = control.getAttribute('aria-label') ?? control.textContent;
    if (!place) return [`${name} takes no taps`];
    // The steps to both sides plus the point itself: 12 + 1 + 26 = 39 is one short and gets
    // reported, 40 passes.
    const wide = reach(control, place, [-1, 0]) + 1 + reach(control, place, [1, 0]);
    const high = reach(control, place, [0, -1]) + 1 + reach(control, place, [0, 1]);
    return Math.min(wide, high) < LEAST ? [`${name}: ${wide} × ${high}`] : [];
  });
}
