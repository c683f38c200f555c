import { AxiosError, type AxiosAdapter } from 'axios';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { fetchCustomer } from '@/client/customers/customers';
import { catalogApi } from '@/client/register/catalogApi';
import { drainNow, listQueuedSales, resendSale } from '@/client/register/offlineSales';
import { isShiftOver, quoteCart } from '@/client/register/sales';
import { ownName } from '@/client/session/keptWork';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { idFrom } from '@/localapi/core/requestId';
import { phDayKey } from '@/rules/businessTime';
import { cents } from '@/rules/money';
import { NEW_ACCOUNT_SALE, orderOf, readAccountSale } from '@/screens/pos/account/accountSale';
import { recordOrder } from '@/screens/pos/account/recordOrder';
import { useCartStore } from '@/screens/pos/cart/useCartStore';
import { dice } from '@/testing/dice';
import { refused } from '@/testing/failures';
import { guest } from '@/testing/guest';
import { closeShift, openShift } from '@/testing/register';
import { openServerShop } from '@/testing/serverShop';

import { cartNow } from './cartNow';
import { queueSale } from './queueSale';
import { recordSale } from './recordSale';
import { quoteRequest, saleRequest } from './saleRequest';
import { forgetSentCart, tryOfOrder, unansweredSale } from './sentCart';

const CASH = 5000;
/** Counts the stock, and may not sell. */
const CLERK = 'clerk';

const byId = (one: { id: string }, other: { id: string }) => (one.id < other.id ? -1 : 1);

let shop: Awaited<ReturnType<typeof openServerShop>>;

// Test files share one cart, and others leave something in it.
beforeEach(() => useCartStore.getState().clear());
afterEach(() => {
  useCartStore.getState().clear();
  forgetSentCart();
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
  useSyncStatus.setState(useSyncStatus.getInitialState());
  shop.close();
  vi.useRealTimers();
});

const whoseTurn = () => useTerminalAuth.getState().user;

/** Half of the sales on their way get no answer. */
function unluckyNetwork(roll: (sides: number) => number) {
  const answer = shop.api.defaults.adapter as AxiosAdapter;
  const late: (() => Promise<unknown>)[] = [];
  const network = { isLucky: false, late };
  shop.api.defaults.adapter = async (config) => {
    const isSale = config.method === 'post' && ['/pos/transactions', '/orders/complete'].includes(config.url ?? '');
    if (isSale && useTerminalAuth.getState().user?.id === CLERK) throw refused(403);
    const fate = isSale && !network.isLucky ? roll(6) : 0;
    if (fate < 3) return answer(config);
    const sent = { ...config };
    // It is recorded, recorded after the app gave up, or never arrives.
    if (fate === 3) await answer(sent).catch(() => {});
    if (fate === 4) late.push(() => answer(sent).catch(() => {}));
    throw new AxiosError('Network Error', 'ERR_NETWORK', config, {});
  };
  return network;
}

test.each(Array.from({ length: 12 }, (_, index) => index + 1))(
  'unlucky day %i: each sale that was completed is recorded once, and of any other the cashier is told',
  async (day) => {
    const roll = dice(day * 7919);
    for (let turn = 0; turn < 9; turn += 1) roll(2);
    const oneOf = <T>(choices: readonly T[]) => choices[roll(choices.length)] as T;
    shop = await openServerShop();
    const [ana, ben, clerk] = ['ana', 'ben', CLERK].map((id) => guest({ id }));
    let now = Date.parse('2026-03-02T20:00:00+08:00');
    vi.setSystemTime(now);
    const { data: nena } = await shop.api.post('/customers', { type: 'company', company_name: 'Nena' });
    const customer = await fetchCustomer(nena.id);
    useTerminalAuth.setState({ token: 'a token', tenant: `unlucky-${day}`, branchId: 'main', user: ana });
    for (const [name, price] of Object.entries({ Haircut: 30, Shave: 17.5, Comb: 0.75 })) {
      await shop.api.post('/products', { name, type: 'service', selling_price: price });
    }
    const { data: products } = await catalogApi.getCatalogSyncPage('', 1);
    const snapshotId = (await shop.api.get('/pos/price-snapshot')).data.data.id;
    const network = unluckyNetwork(roll);
    const cart = useCartStore.getState;
    let sessionId = await openShift(shop);

    /** The totals that the cashier saw, by the key of the sale. */
    const completed = new Map<string, number>();
    /** The days on which orders were first sent, by their key. */
    const days = new Map<string, string>();
    const told = new Set<string | undefined>();
    /** The last sale that each person has tried. */
    const tried = new Map<unknown, string>();
    const takeOver = (user: typeof ana) => {
      useTerminalAuth.setState({ user });
      cart().setShop(ownName('main'));
    };
    takeOver(ana);
    const charge = async () => {
      if (unansweredSale()) {
        told.add(tried.get(whoseTurn()));
        forgetSentCart();
      }
      const sold = cartNow();
      const { lines, discount, walkInName, key } = sold;
      const isOffline = !useSyncStatus.getState().online;
      if (whoseTurn() === clerk || (isOffline && sold.customer)) return;
      if (isOffline) {
        const cashMethod = { id: 'pm_cash', name: 'Cash' };
        const queued = await queueSale({
          ...sold,
          sessionId,
          openedAt: '',
          snapshotId,
          cashMethod,
          cashReceived: CASH,
        });
        completed.set(key, queued.total_amount);
        return;
      }
      tried.set(whoseTurn(), key);
      const quote = await quoteCart(quoteRequest(lines, discount, sold.customer));
      if (sold.customer) {
        const facts = { total: quote.total_amount, notes: [], methods: [], creditLeft: null };
        const reading = readAccountSale(NEW_ACCOUNT_SALE, facts);
        if (!days.has(key)) days.set(key, phDayKey(now));
        const sent = await tryOfOrder(key, orderOf(NEW_ACCOUNT_SALE, reading, quote, { ...sold, customer }));
        const order = sent && (await recordOrder({ ...sold, ...sent, reading }).catch(() => null));
        if (order) completed.set(key, order.total);
        return;
      }
      const tenders = [{ methodId: 'pm_cash', amount: CASH, reference: '' }];
      const request = saleRequest({ sessionId, snapshotId, quote, lines, discount, walkInName, tenders });
      try {
        completed.set(key, (await recordSale({ ...sold, request })).total_amount);
      } catch (error) {
        if (isShiftOver(error)) sessionId = await openShift(shop);
      }
    };

    for (let turn = 0; turn < 100; turn += 1) {
      const { lines } = cart();
      const what = roll(24);
      if (what < 7 || lines.length === 0) cart().addItem(oneOf(products));
      else if (what < 14) await charge();
      else if (what === 14) cart().removeLine(oneOf(lines).uid);
      else if (what === 15) useSyncStatus.setState({ online: !useSyncStatus.getState().online });
      else if (what === 16) await network.late.shift()?.();
      else if (what === 17) await drainNow();
      else if (what === 18) takeOver(oneOf([ana, ben, clerk]));
      else if (what === 19 || what === 20) cart().setCustomer(cart().customer ? null : customer);
      else if (what < 23) vi.setSystemTime((now += 16 * 3_600_000));
      else await closeShift(shop, sessionId).catch(() => {});
    }

    network.isLucky = true;
    useTerminalAuth.setState({ user: ana });
    for (const arrive of network.late) await arrive();
    await drainNow();
    await closeShift(shop, sessionId).catch(() => {});
    const shiftId = await openShift(shop);
    for (const { id, status } of await listQueuedSales()) if (status === 'late') await resendSale({ id, shiftId });
    expect(await listQueuedSales()).toEqual([]);

    for (const user of [ana, ben, clerk]) {
      takeOver(user);
      if (unansweredSale()) told.add(tried.get(user));
      told.add(cart().saleKey ?? undefined);
    }
    const recorded = await shop.db.all<{ id: string; total: number; day: string | null }>(
      `SELECT idempotency_key AS id, total_amount AS total, NULL AS day FROM pos_transactions
      UNION ALL SELECT id, total_amount, date(order_date, '+8 hours') FROM orders`,
    );
    /** The id of an order follows from its key. */
    const idOf = async (key: string) => (days.has(key) ? idFrom('/orders/complete', key) : key);
    const right = await Promise.all(
      [...completed].map(async ([key, total]) => ({
        id: await idOf(key),
        total: cents(total),
        day: days.get(key) ?? null,
      })),
    );
    const known = new Set(right.map(({ id }) => id));
    expect(recorded.filter(({ id }) => known.has(id)).toSorted(byId)).toEqual(right.toSorted(byId));
    const others = new Set(await Promise.all([...told].map((key) => idOf(key ?? ''))));
    expect(recorded.filter(({ id }) => !known.has(id) && !others.has(id))).toEqual([]);
  },
);
