import axios, { isAxiosError, type AxiosAdapter } from 'axios';

import { ownerOf } from '@/client/session/ownerOf';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isLocalBackend } from '@/rules/activeMode';

import { EP } from './endpoints';
import { ENV } from './env';
import { OthersReplyError } from './errors';
import { server } from './server';
import { sendWrite } from './sendWrite';

/** Where carts are sent. Their answers count even if somebody else is signed in by now: the cart must be emptied. */
const SOLD = new Set<string | undefined>([EP.POS.TRANSACTIONS, EP.ORDERS.COMPLETE]);

/** What only asks, though it is sent like a write. */
const QUESTIONS = new Set<string | undefined>([EP.POS.QUOTE, EP.POS.VALIDATE_MANAGER_PIN, EP.PRODUCTS.IMPORT_PREVIEW]);

/** In local mode no request leaves the device: what is sent while it is locked goes nowhere. */
const transport: AxiosAdapter = async (config) => {
  if (isLocalBackend()) throw new Error('The device is locked.');
  const send = config.method === 'get' || QUESTIONS.has(config.url) ? server : sendWrite;
  if (config.method === 'post' && SOLD.has(config.url)) return send(config);
  const asker = ownerOf(useTerminalAuth.getState());
  return send(config).finally(() => {
    const owner = ownerOf(useTerminalAuth.getState());
    if (asker !== '' && owner !== '' && owner !== asker) throw new OthersReplyError();
  });
};

/** The one HTTP client of both modes. In local mode its transport is the backend inside the app. */
export const api = axios.create({
  baseURL: ENV.apiUrl,
  headers: { Accept: 'application/json' },
  timeout: 20_000,
  // Some addresses come from the server. None may take the session elsewhere.
  allowAbsoluteUrls: false,
  adapter: transport,
});

api.interceptors.request.use((config) => {
  const { token, tenant, branchId } = useTerminalAuth.getState();
  if (token) config.headers.set('Authorization', `Bearer ${token}`);
  if (tenant) config.headers.set('X-Tenant', tenant);
  // A request for something that was done at another branch names that branch itself.
  if (branchId) config.headers.set('X-Branch-Id', branchId, false);
  return config;
});

api.interceptors.response.use(undefined, (error: unknown) => {
  if (isAxiosError(error) && error.response?.status === 401) {
    const { token, expireSession } = useTerminalAuth.getState();
    // A request sent before the user signed in again leaves the new session alone.
    if (!token || error.config?.headers.get('Authorization') === `Bearer ${token}`) expireSession();
  }
  throw error;
});
