import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

import { afterEach, expect, test } from 'vitest';

import { setActiveMode } from '@/rules/activeMode';

import { api } from './api';
import { isNetworkError } from './errors';

afterEach(() => setActiveMode(null));

test.each([
  ['get', 'application/json', '{"rows":[]}', { rows: [] }],
  ['get', 'application/json', '{"rows":[', 'silent'],
  ['get', 'application/json', '', 'silent'],
  ['get', 'text/html; charset=utf-8', '<html>Sign in to this network</html>', 'silent'],
  ['delete', 'application/json', '', ''],
  ['csv', 'text/csv', 'name,price', 'name,price'],
])('to a %s, a reply of %s with %j', async (method, type, body, expected) => {
  setActiveMode('online');
  const server = createServer((_request, response) => response.writeHead(200, { 'content-type': type }).end(body));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const request = { baseURL: `http://127.0.0.1:${port}`, url: '/branches' };
  const sent = method === 'csv' ? { ...request, responseType: 'text' as const } : { ...request, method };
  const outcome = api.request<unknown>(sent).then(
    ({ data }) => data,
    (error: unknown) => (isNetworkError(error) ? 'silent' : 'refused'),
  );
  await expect(outcome).resolves.toEqual(expected);
  server.close();
});
