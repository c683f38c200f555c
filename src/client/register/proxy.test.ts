import type { RequestListener, Server } from 'node:http';
import type { AddressInfo } from 'node:net';

import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';

import { createKvPersister } from '@/client/cache/createKvPersister';
import { persistCache } from '@/client/cache/persistCache';
import { queryClient } from '@/client/cache/queryClient';
import { fetchCustomers } from '@/client/customers/customers';
import { recordPayment } from '@/client/customers/payments';
import { api } from '@/client/http/api';
import { isRefused } from '@/client/http/errors';
import { useSyncStatus } from '@/client/http/useSyncStatus';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { setActiveMode } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/records/AuthUser';
import { CASH } from '@/testing/cash';
import { offlineSale, openShift } from '@/testing/register';
import { startServer } from '@/testing/server/startServer';

import { drainNow, listQueuedSales, resendSale, ringOfflineSale } from './offlineSales';
import { watchConnection } from './watchConnection';

const WORKSPACE = 'behind-a-proxy';
const baseURL = api.defaults.baseURL;
let server: Server;
/** What a proxy answers in the place of the server, if it does. */
let said: { status: number; body: string } | null;
let session: Pick<ReturnType<typeof useTerminalAuth.getState>, 'token' | 'user'>;
let goods: { shift: string; haircut: string; nena: string };

beforeAll(async () => {
  said = null;
  server = await startServer(0);
  const [answer] = server.listeners('request') as RequestListener[];
  server.removeAllListeners('request').on('request', (request, response) => {
    if (said) response.writeHead(said.status, { 'content-type': 'application/json' }).end(said.body);
    else answer?.(request, response);
  });
  setActiveMode('online');
  api.defaults.baseURL = `http://127.0.0.1:${(server.address() as AddressInfo).port}/v1`;
  const account = { email: 'owner@example.com', password: 'secret12' };
  const { data } = await api.post<{ token: string; user: AuthUser }>('/auth/login', account, {
    headers: { 'X-Tenant': WORKSPACE },
  });
  session = { token: data.token, user: data.user };
  signIn();
  const shift = await openShift({ api });
  const haircut = await add('/products', { name: 'Haircut', type: 'service', selling_price: 30 });
  const nena = await add('/customers', { type: 'company', company_name: 'Aling Nena' });
  await api.post('/orders/complete', {
    customer_id: nena,
    items: [{ product_id: haircut, quantity: 50, unit_price: 30 }],
  });
  goods = { shift, haircut, nena };
});
afterAll(() => {
  useTerminalAuth.setState(useTerminalAuth.getInitialState());
  api.defaults.baseURL = baseURL;
  setActiveMode(null);
  server.close();
});

let stop: () => void;
beforeEach(() => {
  signIn();
  stop = watchConnection();
});
afterEach(() => {
  said = null;
  stop();
  queryClient.clear();
});

async function add(path: string, body: object): Promise<string> {
  return (await api.post<{ id: string }>(path, body)).data.id;
}

function signIn(): void {
  useTerminalAuth.setState({ ...session, tenant: WORKSPACE, branchId: 'main', sessionExpired: false });
}

const totals = async (path: string) => (await api.get<{ total: number }>(path, { params: { per_page: 1 } })).data.total;
const books = async () => [await totals('/pos/transactions'), await totals('/payments/collections')];

const OTHERS = '{"status":"maintenance"}';
const REFUSAL = '{"message":"No."}';
const SILENCE = { queue: 'waiting', online: false, payment: 'unsure', list: 'kept' };
const NOT_PASSED_ON = { ...SILENCE, payment: 'refused' };
const ANSWER = { queue: 'waiting', online: true, payment: 'refused', list: 'gone' };

test.each([
  [200, OTHERS, SILENCE],
  [200, '', SILENCE],
  [204, '', SILENCE],
  [400, REFUSAL, NOT_PASSED_ON],
  [403, REFUSAL, SILENCE],
  [403, '', SILENCE],
  [404, REFUSAL, NOT_PASSED_ON],
  [404, '', NOT_PASSED_ON],
  [408, REFUSAL, SILENCE],
  [409, REFUSAL, SILENCE],
  [413, REFUSAL, NOT_PASSED_ON],
  [429, OTHERS, SILENCE],
  [500, REFUSAL, SILENCE],
  [503, OTHERS, SILENCE],
  [401, REFUSAL, ANSWER],
  [422, REFUSAL, { ...ANSWER, queue: 'refused' }],
])('what a %i with %j means', async (status, body, expected) => {
  const key = `${status} ${body}`;
  const before = await books();
  const stored = new Map<string, string>();
  const persister = createKvPersister(
    async () => ({
      getValue: async (name) => stored.get(name) ?? null,
      setValue: async (name, value) => void stored.set(name, value),
      removeValue: async (name) => void stored.delete(name),
    }),
    'saved',
    0,
  );
  const endSaving = persistCache(persister, 'Maria');
  const customers = { queryKey: ['customers'], queryFn: () => fetchCustomers(1, ''), retry: false, staleTime: 0 };
  await queryClient.fetchQuery(customers);
  await ringOfflineSale(offlineSale(goods.shift, { productId: goods.haircut, quantity: 1, price: 30 }), {
    total: 30,
    key,
  });
  const payment = { ...CASH, customerId: goods.nena, invoiceIds: [], amount: 30 };

  said = { status, body };
  await drainNow();
  const paid = await recordPayment(payment, key).then(
    () => 'recorded',
    (error: unknown) => (isRefused(error, false) ? 'refused' : 'unsure'),
  );
  await queryClient.fetchQuery(customers).catch(() => {});
  await vi.waitFor(() => expect(useSyncStatus.getState().online).toBe(expected.online));
  const [sale] = await listQueuedSales();
  const list = stored.get('saved')?.includes('Aling Nena') ? 'kept' : 'gone';
  expect({ queue: sale?.status, online: useSyncStatus.getState().online, payment: paid, list }).toEqual(expected);
  endSaving();

  // Once the server answers again, both are sent under their keys, and counted once.
  said = null;
  signIn();
  if (sale?.status === 'refused') await resendSale(sale);
  else await drainNow();
  await recordPayment(payment, key);
  expect(await listQueuedSales()).toEqual([]);
  expect(await books()).toEqual(before.map((count) => count + 1));
});
