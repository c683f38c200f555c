import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

import { afterEach, expect, test } from 'vitest';

import { setActiveMode } from '@/rules/activeMode';

import { api } from './api';
import { isNetworkError } from './errors';

afterEach(() => setActiveMode(null));

test.each([
  ['application/json', '{"id":1}', 'answered'],
  ['text/html; charset=utf-8', '<html>Sign in to this network</html>', 'silent'],
])('a reply of %s', async (type, body, expected) => {
  setActiveMode('online');
  const server = createServer((_request, response) => response.writeHead(200, { 'content-type': type }).end(body));
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  const outcome = api.post('/branches', {}, { baseURL: `http://127.0.0.1:${port}` }).then(
    () => 'answered',
    (error: unknown) => (isNetworkError(error) ? 'silent' : 'refused'),
  );
  await expect(outcome).resolves.toBe(expected);
  server.close();
});
