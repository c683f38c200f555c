import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

import { afterEach, expect, test } from 'vitest';

import { setActiveMode } from '@/rules/activeMode';

import { api } from './api';
import { apiErrorStatus, isNetworkError } from './errors';

afterEach(() => setActiveMode(null));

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
  setActiveMode('online');
  const server = createServer((_request, response) => response.writeHead(status, { 'content-type': type }).end(body));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const request = { baseURL: `http://127.0.0.1:${port}`, url: '/branches' };
  const sent = method === 'csv' ? { ...request, responseType: 'text' as const } : { ...request, method };
  const outcome = api.request<unknown>(sent).then(
    ({ data }) => data,
    (error: unknown) => (isNetworkError(error) ? 'silent' : apiErrorStatus(error)),
  );
  await expect(outcome).resolves.toEqual(expected);
  server.close();
});
