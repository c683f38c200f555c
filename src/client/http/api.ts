import axios, { isAxiosError } from 'axios';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';

import { ENV } from './env';

/** The one HTTP client of both modes. In local mode its transport is the backend inside the app. */
export const api = axios.create({
  baseURL: ENV.apiUrl,
  headers: { Accept: 'application/json' },
  timeout: 20_000,
});

api.interceptors.request.use((config) => {
  const { token, tenant, branchId } = useTerminalAuth.getState();
  if (token) config.headers.set('Authorization', `Bearer ${token}`);
  if (tenant) config.headers.set('X-Tenant', tenant);
  if (branchId) config.headers.set('X-Branch-Id', branchId);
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
