import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';

import { afterEach, beforeEach, expect, test } from 'vitest';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { setActiveMode } from '@/rules/activeMode';
import { guest } from '@/testing/guest';

import { api } from './api';
import { apiErrorMessage, apiErrorStatus, isNetworkError, isRefused } from './errors';

let server: Server;

beforeEach(() => setActiveMode('online'));
afterEach(() => {
  setActiveMode(null);
  server.close();
});

/** Returns the address of a server that answers like this. */
async function serve(answer: RequestListener): Promise<string> {
  server = createServer(answer);
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  return `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
}

const HTML = 'text/html; charset=utf-8';
const PAGE = '<html>Sign in to this network</html>';

test.each<[number, string, string, string, unknown]>([
  [200, 'get', 'application/json', '{"rows":[]}', { rows: [] }],
  [200, 'get', 'application/json', '{"rows":[', 'silent'],
  [200, 'get', 'application/json', '', 'silent'],
  [200, 'get', HTML, PAGE, 'silent'],
  [200, 'delete', 'application/json', '', ''],
  [200, 'csv', 'text/csv', 'name,price', 'name,price'],
  // A proxy answers while the server is updated.
  [401, 'post', HTML, PAGE, 'silent'],
  [403, 'post', HTML, PAGE, 'silent'],
  [404, 'post', 'text/plain', 'page not found', 'silent'],
  [404, 'csv', 'text/plain', 'page not found', 'silent'],
  [404, 'post', 'application/json', '{"message":"Product not found."}', 404],
  [401, 'get', 'text/html', '', 401],
])('%i to a %s, with %s: %j', async (status, method, type, body, expected) => {
  const baseURL = await serve((_request, response) => response.writeHead(status, { 'content-type': type }).end(body));
  const request = { baseURL, url: '/branches' };
  const sent = method === 'csv' ? { ...request, responseType: 'text' as const } : { ...request, method };
  const outcome = api.request<unknown>(sent).then(
    ({ data }) => data,
    (error: unknown) => (isNetworkError(error) ? 'silent' : apiErrorStatus(error)),
  );
  await expect(outcome).resolves.toEqual(expected);
});

test.each(['/pos/transactions', '/auth/me'])(
  'a 403 is the server’s own, unless nobody may ask who they are: %s',
  async (forbidden) => {
    useTerminalAuth.setState({ user: guest({ is_tenant_admin: true }) });
    const asked: unknown[] = [];
    const baseURL = await serve(({ url, headers }, response) => {
      asked.push([url, headers['idempotency-key']]);
      const isElsewhere = headers['x-branch-id'] === 'not theirs';
      const isForbidden = isElsewhere || url === '/pos/transactions' || url === forbidden;
      response.writeHead(isForbidden ? 403 : 404, { 'content-type': 'application/json' }).end('{"message":"No."}');
    });
    const sent = { 'Idempotency-Key': 'k', 'X-Branch-Id': 'not theirs' };
    const sale = api.post('/pos/transactions', {}, { baseURL, headers: sent });
    const error: unknown = await sale.catch((failure: unknown) => failure);
    expect(apiErrorStatus(error)).toBe(forbidden === '/auth/me' ? undefined : 403);
    expect(asked.slice(0, 2)).toEqual([
      ['/pos/transactions', 'k'],
      ['/auth/me', undefined],
    ]);
    useTerminalAuth.setState(useTerminalAuth.getInitialState());
  },
);

test.each([PAGE, ''])('a file that is too large for a proxy is refused in words, though it says %j', async (body) => {
  const baseURL = await serve((_request, response) => response.writeHead(413, { 'content-type': HTML }).end(body));
  const error: unknown = await api.post('/logo', new FormData(), { baseURL }).catch((failure: unknown) => failure);
  expect([apiErrorMessage(error), isRefused(error, false)]).toEqual(['The file is too large for the server.', true]);
});
