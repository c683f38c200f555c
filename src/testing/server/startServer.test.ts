import type { AddressInfo } from 'node:net';

import { expect, test } from 'vitest';

import { startServer } from './startServer';

test('a table arrives as a file that spreadsheets can read', async () => {
  const server = await startServer(0);
  const { port } = server.address() as AddressInfo;
  const headers = { 'X-Tenant': 'tables' };
  const ask = (path: string, init: RequestInit) => fetch(`http://127.0.0.1:${port}/v1${path}`, { headers, ...init });
  const body = JSON.stringify({ email: 'owner@example.com', password: 'secret12' });
  const { token } = (await (await ask('/auth/login', { method: 'POST', body })).json()) as { token: string };
  const table = await ask('/products/import/template', { headers: { ...headers, Authorization: `Bearer ${token}` } });
  expect(await table.text()).toMatch(/^name,sku,/);
  server.close();
});
