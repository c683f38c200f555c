import { AxiosError, type AxiosAdapter } from 'axios';
import { afterEach, beforeEach, expect, test } from 'vitest';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { catalogApi } from '@/client/register/catalogApi';
import { drainNow, listQueuedSales, resendSale } from '@/client/register/offlineSales';
import { isShiftOver, quoteCart } from '@/client/register/sales';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { cents } from '@/rules/money';
import { useCartStore } from '@/screens/pos/cart/useCartStore';
import { dice } from '@/testing/dice';
import { guest } from '@/testing/guest';
import { closeShift, openShift } from '@/testing/register';
import { openServerShop } from '@/testing/serverShop';

import { cartNow } from './cartNow';
import { queueSale } from './queueSale';
import { recordSale } from './recordSale';
import { quoteRequest, saleRequest } from './saleRequest';
import { forgetSentCart, unansweredSale } from './sentCart';

const CASH = 5000;

const byKey = (one: { key: string }, other: { key: string }) => (one.key < other.key ? -1 : 1);

let shop: Awaited<ReturnType<typeof openServerShop>>;

// Test files share one cart, and others leave something in it.
beforeEach(() => useCartStore.getState().clear());
afterEach(() => {
  useCartStore.getState().clear();
  forgetSentCart();
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
  useSyncStatus.setState(useSyncStatus.getInitialState());
  shop.close();
});

/** Half of the sales on their way get no answer. */
function unluckyNetwork(roll: (sides: number) => number) {
  const answer = shop.api.defaults.adapter as AxiosAdapter;
  const late: (() => Promise<unknown>)[] = [];
  const network = { isLucky: false, late };
  shop.api.defaults.adapter = async (config) => {
    const isSale = config.url === '/pos/transactions' && config.method === 'post';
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
    const [ana, ben] = [guest({ id: 'ana' }), guest({ id: 'ben' })];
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
    const told = new Set<string | undefined>();
    let tried: string | undefined;
    const charge = async () => {
      if (unansweredSale()) {
        told.add(tried);
        forgetSentCart();
      }
      const sold = cartNow();
      const { lines, discount, walkInName, key } = sold;
      if (!useSyncStatus.getState().online) {
        const cashMethod = { id: 'pm_cash', name: 'Cash' };
        const queued = await queueSale({ ...sold, sessionId, snapshotId, cashMethod, cashReceived: CASH });
        completed.set(key, queued.total_amount);
        return;
      }
      tried = key;
      const quote = await quoteCart(quoteRequest(lines, discount));
      const tenders = [{ methodId: 'pm_cash', amount: CASH, reference: '' }];
      const request = saleRequest({ sessionId, snapshotId, quote, lines, discount, walkInName, tenders });
      try {
        completed.set(key, (await recordSale({ ...sold, request })).total_amount);
      } catch (error) {
        if (isShiftOver(error)) sessionId = await openShift(shop);
      }
    };

    for (let turn = 0; turn < 60; turn += 1) {
      const { lines } = cart();
      const what = roll(20);
      if (what < 7 || lines.length === 0) cart().addItem(oneOf(products));
      else if (what < 14) await charge();
      else if (what === 14) cart().removeLine(oneOf(lines).uid);
      else if (what === 15) useSyncStatus.setState({ online: !useSyncStatus.getState().online });
      else if (what === 16) await network.late.shift()?.();
      else if (what === 17) await drainNow();
      else if (what === 18) useTerminalAuth.setState({ user: oneOf([ana, ben]) });
      else await closeShift(shop, sessionId).catch(() => {});
    }

    network.isLucky = true;
    for (const arrive of network.late) await arrive();
    await drainNow();
    await closeShift(shop, sessionId).catch(() => {});
    const shiftId = await openShift(shop);
    for (const { id, status } of await listQueuedSales()) if (status === 'late') await resendSale({ id, shiftId });
    expect(await listQueuedSales()).toEqual([]);

    if (unansweredSale()) told.add(tried);
    const recorded = await shop.db.all<{ key: string; total: number }>(
      'SELECT idempotency_key AS key, total_amount AS total FROM pos_transactions',
    );
    const others = recorded.filter(({ key }) => !completed.has(key) && !told.has(key) && key !== cart().saleKey);
    expect(others).toEqual([]);
    const right = [...completed].map(([key, total]) => ({ key, total: cents(total) }));
    expect(recorded.filter(({ key }) => completed.has(key)).toSorted(byKey)).toEqual(right.toSorted(byKey));
  },
);
