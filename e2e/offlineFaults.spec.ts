/*
 * Plays faults of the network, the server and the session against a running register, then checks
 * what the till shows and how many sales the server holds. Typically a test opens a workspace
 * through openRegister, puts a route handler in the way of a request, sells with the buttons a
 * cashier would press, and compares countSales with the sales rung up. A lost sale makes that
 * number too low, a repeated one too high. Steps within a test share one page and one workspace,
 * so totals grow from step to step, and moving or dropping a step changes the numbers expected
 * after it. Handlers have to be in place before the click or the reconnection that sets off the
 * request.
 */
import { expect, type Locator, type Page, type Request, type Route } from '@playwright/test';

import { ANYWHERE, befallWrites, FAULTS, loseAnswer, loseInvoice, NO_ANSWER, refuse } from './faults';
import { ACCOUNT, CASHIER, newWorkspace, signIn, signInElsewhere, startOnline } from './online';
import { openPage, test, untilStored } from './shop';

/**
 * Matches the end of the URL, so a path below it, such as one sale by its id, isn't caught.
 * Reading the list has the same URL as posting a sale, hence the extra checks for POST below.
 */
const SALES = /\/pos\/transactions$/;

/**
 * One way for the sending of a sale to go wrong, with flags for what the till then needs before
 * the sale can be sent.
 */
interface Fault {
  name: string;
  /**
   * Gets the request before it reaches the server and decides whether it goes on. It may settle
   * without answering the route, which leaves the request hanging. The workspace is passed for
   * faults that act on the account as well as on the request.
   */
  befall: (route: Route, workspace: string) => Promise<unknown>;
  /** It meets the repetition by the app as well. */
  lasts?: true;
  /** From then on, a waiting sale is only sent on request. */
  isRefusal?: true;
  /** Whoever was signed in has to sign in again. */
  endsSession?: true;
}

/**
 * Both sale tests run through this list and expect index + 1 sales after each entry, so every
 * fault has to end with exactly one more sale on the server. A new entry needs the right flags, or
 * the tests look for the wrong buttons.
 */
const SALE_FAULTS: Fault[] = [
  ...FAULTS.map(({ name, befall }) => ({ name, befall, lasts: true as const })),
  { name: 'no answer comes for 20 seconds', befall: () => new Promise((resolve) => setTimeout(resolve, 21_000)) },
  {
    name: 'a 401',
    // The second sign-in has to finish before the request goes on, so that the server judges the
    // sale by a session that has already been replaced.
    async befall(route, workspace) {
      await signInElsewhere(workspace);
      await route.continue();
    },
    endsSession: true,
  },
  { name: 'a 409', befall: refuse(409) },
  { name: 'a 422', befall: refuse(422), isRefusal: true },
];

test('a sale exists once after the next try, whatever fault it met', async ({ page }) => {
  test.slow();
  const button = buttonsOf(page);
  const workspace = await openRegister(page);
  for (const [index, fault] of SALE_FAULTS.entries()) {
    await test.step(fault.name, async () => {
      await addHaircut(page);
      // Set up after the cart is filled and before the click, so that the sale is what meets the
      // fault.
      await befallNextSale(page, fault, workspace);
      await button('Complete sale · 30.00').click();
      if (fault.endsSession) await signInAgain(page);
      const isOver = page.getByText('Sale complete');
      const isHeld = page.getByText('Sale failed').or(page.getByText(NO_ANSWER));
      // isVisible below doesn't wait, so one of the two outcomes has to be on the screen first.
      // Without this, a sale that is still on its way would look like a failed one and be sent
      // again too early.
      if (!fault.endsSession) await expect(isOver.or(isHeld)).toBeVisible();
      // Some faults are overcome by the app's own repetition, and then the sale is already over.
      // Otherwise the cashier presses the same button again, which must not make a second sale.
      if (!(await isOver.isVisible())) await button('Complete sale · 30.00').click();
      await expect(isOver).toBeVisible();
      await button('Next sale').click();
      // Counts all sales of the workspace so far: after the third fault (index 2) there have to be
      // 3, neither 2 nor 4.
      expect(await countSales(page)).toBe(index + 1);
    });
  }

  await test.step('the app is closed before the reply', async () => {
    await addHaircut(page);
    const written = befallWithClosing(page, workspace);
    await button('Complete sale · 30.00').click();
    // From here the server has answered, but the page hasn't heard of it. Reloading earlier could
    // cut off the request before the sale was recorded.
    await written;
    await untilStored(page);
    await page.reload();
    // Nothing is added to the cart after the reload: it has to come back by itself, and paying for
    // it again must lead to the sale that the server already has.
    await button(/^Charge/).click();
    await button('Complete sale · 30.00').click();
    await expect(page.getByText('Sale complete')).toBeVisible();
    await button('Next sale').click();
    expect(await countSales(page)).toBe(SALE_FAULTS.length + 1);
  });
});

test('a queued sale exists once after the next upload, whatever fault it met', async ({ page, context }) => {
  test.slow();
  const button = buttonsOf(page);
  const workspace = await openRegister(page);
  const queueSale = async () => {
    await context.setOffline(true);
    await expect(page.getByText('Offline', { exact: true })).toBeVisible();
    await addHaircut(page);
    await button('Queue offline sale · 30.00').click();
    await button('Next sale').click();
  };
  for (const [index, fault] of SALE_FAULTS.entries()) {
    await test.step(fault.name, async () => {
      await queueSale();
      await befallNextSale(page, fault, workspace);
      // Listens before the connection returns, since the upload may start at once. The check for
      // POST keeps a reading of the sales list from passing for it.
      const sent = page.waitForRequest((request) => SALES.test(request.url()) && request.method() === 'POST');
      await context.setOffline(false);
      await sent;
      if (fault.endsSession) {
        await signInAgain(page);
      } else {
        // A refused sale stays on the till with its cash in the drawer, so ending the shift has to
        // warn of the amount that the server doesn't count.
        if (fault.isRefusal) await expectInDrawer(page, '₱30.00 in the drawer isn’t counted here');
        await button('1 unsynced').click();
        // A waiting sale can be sent along with the others, while a refused one has its own
        // button, because the app doesn't repeat it unasked.
        await button(fault.isRefusal ? 'Send again' : 'Send 1 sale now').click();
        await expect(page.getByText('Every sale has been sent')).toBeVisible();
        await button('Close').click();
      }
      await expect(button('1 unsynced')).toBeHidden();
      expect(await countSales(page)).toBe(index + 1);
    });
  }

  await test.step('the app is closed before the reply', async () => {
    await queueSale();
    const written = befallWithClosing(page, workspace);
    await context.setOffline(false);
    await written;
    // The reload drops the page that was waiting for the reply. The new one finds the sale still
    // queued and has to send it again without making another.
    await page.reload();
    await expect(page.getByText('SHIFT-000001')).toBeVisible();
    await expect(button('1 unsynced')).toBeHidden();
    expect(await countSales(page)).toBe(SALE_FAULTS.length + 1);
  });
});

test('an order without an answer isn’t silently sold again over the counter', async ({ page }) => {
  const button = buttonsOf(page);
  await openRegister(page);
  await page.evaluate(() => shopApi?.post('/customers', { type: 'company', company_name: 'Aling Nena' }));
  await addHaircut(page);
  await loseInvoice(page);
  // It stands on her account, whatever she pays now.
  await page.getByRole('radio', { name: 'Pay now' }).click();
  await page.getByRole('radio', { name: /^Cash/ }).click();
  await button(/^Create invoice/).click();
  await expect(page.getByText('The last try was not answered')).toBeVisible();
  await button('Cancel').click();
  await button('Remove customer').click();
  await expect(page.getByText('₱30.00 for Aling Nena may have been recorded.')).toBeVisible();
  // The sale over the counter needs this extra consent, because the invoice may already stand on
  // the server for the same goods.
  await button('Charge this cart').click();
  await button('Complete sale · 30.00').click();
  await expect(page.getByText('Sale complete')).toBeVisible();
});

test('a shift is opened and closed once, though both answers get lost', async ({ page }) => {
  const button = buttonsOf(page);
  await startOnline(page);
  await page.goto('/online');
  // With times: 1 the handler takes the first request alone, so the repetition reaches the server
  // and has to find the shift that the lost answer was about.
  await page.route('**/pos/sessions/open', loseAnswer, { times: 1 });
  await button('Open shift').click();
  await expect(page.getByText('SHIFT-000001')).toBeVisible();
  await button('Maria Santos menu').click();
  await button('End shift').click();
  await page.getByLabel('Counted cash').fill('0');
  await page.route('**/close', loseAnswer, { times: 1 });
  await button('Close shift & sign out').click();
  await expect(page.getByRole('heading', { name: 'Sign in' })).toBeVisible();
});

test('a register sells on within 8 seconds while its line is up but silent, and each sale exists once', async ({
  page,
}) => {
  test.slow();
  const button = buttonsOf(page);
  await openRegister(page);
  // The handler never settles, so requests neither fail nor finish. Unlike setOffline, the browser
  // still believes that it is connected, and the app has to notice the silence by its own time
  // limits.
  const goSilent = () => page.route(/\/v1\//, () => new Promise(() => {}));
  const comeBack = async () => {
    // Without a handler as second argument, this removes whatever was routed under this pattern.
    // Handlers under other patterns, such as the one for quotes, aren't touched by it.
    await page.unroute(/\/v1\//);
    await expect(page.getByText(/unsynced/)).toBeHidden();
  };

  await test.step('while it prices', async () => {
    await goSilent();
    // Waits for the app to drop its quote request. The sale is finished first, so that this late
    // failure can be shown to leave no error message behind.
    const givenUp = page.waitForEvent('requestfailed', { predicate: isFor('/pos/quote') });
    await addHaircut(page);
    await expectWithin(8, button('Queue offline sale · 30.00'));
    await button('Queue offline sale · 30.00').click();
    await button('Next sale').click();
    await givenUp;
    await expect(page.getByText('Could not price the sale')).toBeHidden();
  });

  await test.step('while the shift is checked', async () => {
    await page.reload();
    await expectWithin(6, page.getByText('SHIFT-000001'));
    await addHaircut(page);
    await expectWithin(8, button('Queue offline sale · 30.00'));
    // It is back before the sale is paid.
    await comeBack();
    await button('Complete sale · 30.00').click();
    await button('Next sale').click();
    // The sale queued in the step before and the one just paid: 2.
    expect(await countSales(page)).toBe(2);
  });

  await test.step('and comes back without the price', async () => {
    // The rest of the server answers again and the quote alone hangs. The till has to offer an
    // ordinary sale, not a queued one, at a price of its own.
    await befallWrites(page, /quote$/, [() => new Promise(() => {})]);
    await addHaircut(page);
    await expectWithin(8, button('Complete sale · 30.00'));
    await button('Complete sale · 30.00').click();
    await button('Next sale').click();
  });

  await test.step('while a sale is sent', async () => {
    await addHaircut(page);
    // The price has to be there before the line goes silent, or this step would test the pricing
    // once more instead of the sending.
    await expect(button('Complete sale · 30.00')).toBeVisible();
    await goSilent();
    // The server does get this sale, though its answer never comes. The cashier then queues the
    // same sale, so the total has to rise from 3 to 4 and not to 5.
    await befallWrites(page, SALES, [loseForEver]);
    await button('Complete sale · 30.00').click();
    await expectWithin(8, page.getByText('Offline', { exact: true }));
    await expect(page.getByText('Charging…')).toBeVisible();
    await button('Queue offline sale · 30.00').click();
    await button('Next sale').click();
    await comeBack();
    expect(await countSales(page)).toBe(4);
  });
});

/** What a proxy says for a server that it misses, in the server's own format. */
const PROXY_SAYS = [
  { status: 404, json: { message: 'No such route.' } },
  { status: 400, json: { error: 'Bad request' } },
  { status: 403, json: { message: 'Forbidden' } },
  { status: 408, body: '' },
  { status: 413, json: { message: 'Too large' } },
  { status: 500, json: { message: 'Server Error' } },
  { status: 200, json: { status: 'maintenance' } },
  { status: 200, body: '' },
];

test('three days behind a proxy that answers for its server: the till sells on, and each sale exists once', async ({
  page,
}) => {
  test.slow();
  const button = buttonsOf(page);
  await openRegister(page);
  const start = Date.now();
  for (const [index, answer] of PROXY_SAYS.entries()) {
    // One function per answer, kept in a variable so that unroute below can remove exactly this
    // handler by reference.
    const speak = (route: Route) => route.fulfill({ ...answer, headers: ANYWHERE });
    await test.step(`${answer.status} ${JSON.stringify(answer.json ?? answer.body)}`, async () => {
      // Three answers share a day: indexes 0 to 2 fall on the first, 3 to 5 on the second, 6 and 7
      // on the third. The shift stays open throughout.
      await page.clock.setSystemTime(start + Math.floor(index / 3) * 86_400_000);
      await page.route(/\/v1\//, speak);
      // It begins while the sale is being priced.
      await addHaircut(page);
      await button('Queue offline sale · 30.00').click();
      await expect(page.getByText('Sale complete')).toBeVisible();
      await button('Next sale').click();

      // The server is back, but the proxy still speaks to the first sale that is sent.
      await befallWrites(page, SALES, [speak, speak]);
      const sent = page.waitForRequest((request) => SALES.test(request.url()) && request.method() === 'POST');
      await page.unroute(/\/v1\//, speak);
      // Reads through the page's own client, so that the app sees a real answer from the server
      // again. The wait for the upload was set up beforehand and can't miss it.
      await page.evaluate(() => shopApi?.get('/pos/price-snapshot'));
      await sent;
      await expect(page.getByText('Offline', { exact: true })).toBeHidden();
      // An answer such as 400 or 403 from the proxy isn't the server's verdict on the sale, so the
      // sale must stay queued and be sent again.
      await expect(page.getByText(/refused/)).toBeHidden();
    });
  }
  await expect(page.getByText(/unsynced/)).toBeHidden();
  expect(await countSales(page)).toBe(PROXY_SAYS.length);
  await button('Maria Santos menu').click();
  await button('End shift').click();
  // Opening cash and one haircut per answer: 500 + 30 × 8 = 740. The drawer balances just when no
  // sale is missing and none is there twice.
  await page.getByLabel('Counted cash').fill(String(500 + 30 * PROXY_SAYS.length));
  await expect(page.getByText('Balanced ✓')).toBeVisible();
});

test('a sale that a firewall never lets through holds up neither the others nor the end of the shift', async ({
  page,
  context,
}) => {
  const button = buttonsOf(page);
  await openRegister(page);
  await context.setOffline(true);
  for (const reference of ['first', 'second']) {
    await addHaircut(page);
    await button('Queue offline sale · 30.00').click();
    await button('Next sale').click();
    await expect(button(reference === 'first' ? '1 unsynced' : '2 unsynced')).toBeVisible();
  }
  let blocked: string | undefined;
  await page.route(SALES, (route) => {
    const key = route.request().headers()['idempotency-key'];
    // Reading the list shares the URL, and countSales needs it below. Leaving here also keeps a
    // read, which isn't a sale, from setting blocked.
    if (route.request().method() !== 'POST') return route.fallback();
    // The first sale to arrive is the one that stays blocked. Its idempotency key identifies it on
    // every repetition, while a sale with another key passes.
    blocked ??= key;
    const page403 = { status: 403, headers: ANYWHERE, contentType: 'text/html', body: '<h1>Blocked</h1>' };
    return key === blocked ? route.fulfill(page403) : route.fallback();
  });
  await context.setOffline(false);
  await expect(page.getByText(/^Sale OFF-000001 has to wait: No answer/)).toBeVisible();
  await expect(button('1 unsynced')).toBeVisible();
  expect(await countSales(page)).toBe(1);
  // The two clicks and the check are repeated together until the warning shows. The short timeout
  // inside lets a failed round end quickly and start afresh.
  await expect(async () => {
    await button('Maria Santos menu').click();
    await button('End shift').click();
    await expect(page.getByText('₱30.00 in the drawer may not be counted here')).toBeVisible({ timeout: 1000 });
  }).toPass();
});

test('a shift that was closed elsewhere leads to the next one, and the cart stays', async ({ page, context }) => {
  test.slow();
  const button = buttonsOf(page);
  await openRegister(page);
  // Waits until the button is gone, so that the next click doesn't meet the form for opening a
  // shift.
  const openNext = async () => {
    await button('Open shift').click();
    await expect(button('Open shift')).toBeHidden();
  };

  await test.step('while a cart is paid', async () => {
    await addHaircut(page);
    await expect(button('Complete sale · 30.00')).toBeVisible();
    await closeElsewhere(page);
    await button('Complete sale · 30.00').click();
    await expect(page.getByText('This session is closed. Open a new session to sell.')).toBeVisible();
    await openNext();
    // The cart isn't filled again: the refused sale has to be still in it after the new shift was
    // opened.
    await button(/^Charge/).click();
    await button('Complete sale · 30.00').click();
    await button('Next sale').click();
  });

  await test.step('while the drawer is counted', async () => {
    await button('Maria Santos menu').click();
    await button('End shift').click();
    await page.getByLabel('Counted cash').fill('30');
    await closeElsewhere(page);
    await button('Close shift & sign out').click();
    await expect(page.getByText('Session is already closed.')).toBeVisible();
    await expect(page.getByText('Shift closed')).toBeHidden();
    await openNext();
  });

  await test.step('while there was no connection', async () => {
    await context.setOffline(true);
    await addHaircut(page);
    // Closes the shift while the queued sale is held in the route, so the sale arrives for a shift
    // that was open when it was rung up and is closed when the server sees it.
    const comeLate = async (route: Route) => {
      await closeElsewhere(page);
      await route.continue();
    };
    await befallWrites(page, SALES, [comeLate]);
    await button('Queue offline sale · 30.00').click();
    await expect(page.getByText('Sale complete')).toBeVisible();
    await context.setOffline(false);
    await expect(page.getByText(/was refused by the server/)).toBeAttached();
    await button('Next sale').click();
    await openNext();
    await button('1 unsynced').click();
    await button('Add to my shift').click();
    await button('Add sale').click();
    await expect(page.getByText('Every sale has been sent')).toBeVisible();
    // One sale from the first step and this one. The counting step sold nothing, and the refused
    // attempts must not show up.
    expect(await countSales(page)).toBe(2);
  });
});

test('a register that can’t unlock its own database sells on with a new one', async ({ page, context }) => {
  const button = buttonsOf(page);
  await openRegister(page);
  // Same origin, so the database can be reached, but without the app, which would otherwise hold
  // it open.
  await page.goto('/favicon.ico');
  await page.evaluate(loseRegisterKey);
  await page.goto('/online');
  await button('Repair').click();
  await expect(page.getByText('have not reached the server yet may be lost')).toBeVisible();
  // Two quick clicks, as an impatient cashier makes them: the second must not disturb the repair
  // that the first has begun.
  await button('Repair register').dblclick();
  await expect(page.getByText('Register repaired')).toBeVisible();
  await expect(button('Repair')).toBeHidden();

  // All that it needs without a connection is there again, also after a restart.
  await context.setOffline(true);
  await addHaircut(page);
  await button('Queue offline sale · 30.00').click();
  await button('Next sale').click();
  await page.goto('about:blank');
  await context.setOffline(false);
  // The page itself may load, but its requests to the API fail, so the till has to start from what
  // the repair has stored.
  await page.route(/\/v1\//, (route) => route.abort());
  await page.goto('/online');
  await addHaircut(page);
  await button('Queue offline sale · 30.00').click();
  await button('Next sale').click();
  await page.unroute(/\/v1\//);
  await expect(page.getByText(/unsynced/)).toBeHidden();
  expect(await countSales(page)).toBe(2);
});

test('queued sales wait while another workspace is signed in', async ({ page, context }) => {
  const button = buttonsOf(page);
  const home = await openRegister(page);
  await context.setOffline(true);
  await addHaircut(page);
  await button('Queue offline sale · 30.00').click();
  await button('Next sale').click();
  await openPage(page, '/online/dashboard');
  await button('Account').click();
  await button('Log out').click();
  await expect(page.getByText(/^1 sale\(s\) are still waiting to upload/)).toBeVisible();
  await button('OK').click();
  await signInElsewhere(home);
  await context.setOffline(false);
  await button('Log in with another account').click();

  await changeWorkspace(page, newWorkspace());
  await signIn(page);
  await page.goto('/online');
  await expect(page.getByLabel('Opening cash')).toBeVisible();
  await expect(page.getByText(/unsynced/)).toBeHidden();
  // The sale waiting on this device belongs to the first workspace and must not be uploaded into
  // this one.
  expect(await countSales(page)).toBe(0);
  await button('Sign out').click();

  await changeWorkspace(page, home);
  await signIn(page, CASHIER);
  // The upload starts by itself after the sign-in, at an unknown moment, so the count is polled.
  // Another user of the same workspace may send what was queued there.
  await expect.poll(() => countSales(page)).toBe(1);
});

async function changeWorkspace(page: Page, workspace: string): Promise<void> {
  await page.getByRole('button', { name: /^Change/ }).click();
  await page.getByLabel('Workspace').fill(workspace);
}

function buttonsOf(page: Page) {
  // With a string the whole name has to match, so 'Repair' doesn't find 'Repair register'. For a
  // regular expression exact has no effect.
  return (name: string | RegExp) => page.getByRole('button', { name, exact: true });
}

/** A workspace that sells a haircut for 30 pesos, with an open shift. */
async function openRegister(page: Page): Promise<string> {
  const workspace = await startOnline(page);
  await page.evaluate(async () => {
    await shopApi?.post('/products', { name: 'Haircut', type: 'service', selling_price: 30 });
    await shopApi?.post('/pos/sessions/open', { terminal_id: 'local-terminal', opening_cash: 500 });
  });
  await page.goto('/online');
  // Only what has been read once can be sold without a connection.
  await page.getByPlaceholder('Search or scan barcode').fill('hair');
  await expect(buttonsOf(page)(/^Haircut/)).toBeVisible();
  return workspace;
}

/**
 * Leaves the till at the payment, with nothing paid yet. The name of the button pressed next shows
 * whether the till believes it is connected.
 */
async function addHaircut(page: Page): Promise<void> {
  const button = buttonsOf(page);
  await page.getByPlaceholder('Search or scan barcode').fill('hair');
  await button(/^Haircut/).click();
  await button(/^Charge/).click();
}

function befallNextSale(page: Page, { befall, lasts }: Fault, workspace: string): Promise<void> {
  const meet = (route: Route) => befall(route, workspace);
  // A lasting fault is given twice, for the first request and for the repetition by the app. What
  // the cashier sends after that goes through.
  return befallWrites(page, SALES, lasts ? [meet, meet] : [meet]);
}

/** The owner closes the open shift on another device. */
async function closeElsewhere(page: Page): Promise<void> {
  await page.evaluate(async () => {
    // Takes the first open shift in the list, so one has to be open. The call runs in the
    // register's page but goes straight to the API, so the till isn't told.
    const { data } = await shopApi!.get('/pos/sessions', { params: { status: 'open' } });
    await shopApi!.patch(`/pos/sessions/${data.data[0].id}/close`, { closing_cash: 7 });
  });
}

function isFor(path: string) {
  return (request: Request) => request.url().endsWith(path);
}

/** What a cashier reads who tries to end the shift. */
async function expectInDrawer(page: Page, text: string): Promise<void> {
  const button = buttonsOf(page);
  await expect(page.getByText(/was refused by the server/)).toBeVisible();
  await button('Maria Santos menu').click();
  await button('End shift').click();
  await expect(page.getByText(text)).toBeVisible();
  await button('Keep selling').click();
}

/** The next sale is recorded, but its reply never arrives. */
function befallWithClosing(page: Page, workspace: string): Promise<void> {
  return new Promise((resolve) => {
    // Passes the request to the server and resolves once that has replied, without ever fulfilling
    // the route. Call it before the sale is sent and await it before the page is closed or
    // reloaded.
    const befall = (route: Route) => route.fetch().then(() => resolve());
    void befallNextSale(page, { name: 'closed', befall }, workspace);
  });
}

/** Counts seconds in which the page could do as it liked: a busy machine takes longer for each. */
async function expectWithin(seconds: number, what: Locator): Promise<void> {
  // Rounds, not a clock: 8 seconds are at most 80 rounds of 100 ms plus whatever untilStored
  // takes. It looks for the element in the page, whether or not it is visible.
  for (let tenths = 0; tenths < 10 * seconds && (await what.count()) === 0; tenths += 1) {
    await untilStored(what.page());
    await what.page().waitForTimeout(100);
  }
  expect(await what.count(), `within ${seconds} seconds`).toBeGreaterThan(0);
}

async function loseForEver(route: Route): Promise<void> {
  // The server has recorded the request once this returns. The promise after it never settles, so
  // the page is left without an answer or an error.
  await route.fetch();
  await new Promise(() => {});
}

async function signInAgain(page: Page): Promise<void> {
  const button = buttonsOf(page);
  await page.getByLabel('Password', { exact: true }).fill(ACCOUNT.password);
  await button('Sign in and continue').click();
  // Asked for because signInElsewhere has left another session open for the same account.
  await button('End other sessions and continue').click();
  await expect(page.getByText('You were signed out')).toBeHidden();
}

function countSales(page: Page): Promise<number | undefined> {
  // Takes the total that the server states, not the length of the list. It is undefined while the
  // page has no shopApi, which fails a comparison with a number or makes a poll try again.
  return page.evaluate(async () => (await shopApi?.get<{ total: number }>('/pos/transactions'))?.data.total);
}

/** Runs in a page that has no hold on the database. */
function loseRegisterKey(): Promise<void> {
  // Runs inside the page, so it can't use anything from this module. It resolves when the
  // transaction is complete, not when the deletion is requested, and closes its connection first
  // so that it doesn't stand in the way of the app.
  return new Promise((resolve) => {
    const opening = indexedDB.open('secure-store');
    opening.onsuccess = () => {
      const removing = opening.result.transaction('secrets', 'readwrite');
      removing.objectStore('secrets').delete('db_key_terminal.db');
      removing.oncomplete = () => {
        opening.result.close();
        resolve();
      };
    };
  });
}
