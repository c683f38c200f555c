import { AxiosError, type AxiosAdapter, type InternalAxiosRequestConfig } from 'axios';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { setLocalLockHandler, useTerminalAuth } from '@/client/session/useTerminalAuth';
import { setActiveMode } from '@/rules/activeMode';

import { api } from './api';

const session = { token: 'A', tenant: 'nena', branchId: 'b1', sessionExpired: false };
const signedOut = { token: null, tenant: null, branchId: null, sessionExpired: false };

let sent: InternalAxiosRequestConfig;
beforeEach(() => setActiveMode('online'));
afterEach(() => {
  setActiveMode(null);
  useTerminalAuth.setState(signedOut);
});

const headers = () => ['Authorization', 'X-Tenant', 'X-Branch-Id'].map((name) => sent.headers.get(name));

/** The server's refusal, before which something else may happen. */
const refuse =
  (before = () => {}): AxiosAdapter =>
  async (config) => {
    sent = config;
    before();
    const response = { status: 401, data: {}, statusText: '', headers: {}, config };
    throw new AxiosError('Refused', AxiosError.ERR_BAD_REQUEST, config, {}, response);
  };

test('requests carry the session of the moment, and nothing without one', async () => {
  await expect(api.get('/orders', { adapter: refuse() })).rejects.toThrow('Refused');
  expect(headers()).toEqual([undefined, undefined, undefined]);
  useTerminalAuth.setState(session);
  await expect(api.get('/orders', { adapter: refuse(), headers: { 'X-Tenant': 'another' } })).rejects.toMatchObject({
    response: { status: 401 },
  });
  expect(headers()).toEqual(['Bearer A', 'nena', 'b1']);
});

test('a refused token ends its own session, not the one that followed', async () => {
  useTerminalAuth.setState(session);
  await expect(api.get('/orders', { adapter: refuse(() => useTerminalAuth.setState({ token: 'B' })) })).rejects.toThrow(
    'Refused',
  );
  expect(useTerminalAuth.getState()).toMatchObject({ token: 'B', sessionExpired: false });
  await expect(api.get('/orders', { adapter: refuse() })).rejects.toThrow('Refused');
  expect(useTerminalAuth.getState()).toMatchObject({ token: null, tenant: 'nena', sessionExpired: true });
});

test('in local mode a refusal locks the device and leaves the session to the lock', async () => {
  const lock = vi.fn<() => void>();
  setLocalLockHandler(lock);
  setActiveMode('offline');
  useTerminalAuth.setState(session);
  await expect(api.get('/orders', { adapter: refuse() })).rejects.toThrow('Refused');
  setLocalLockHandler(null);
  expect(lock).toHaveBeenCalledOnce();
  expect(useTerminalAuth.getState()).toMatchObject(session);
});

test('in local mode no request leaves the device while it is locked', async () => {
  setActiveMode('offline');
  await expect(api.get('/orders')).rejects.toThrow('The device is locked.');
});

test('an address from the server leads nowhere else', () => {
  expect(api.getUri({ url: 'https://elsewhere.test/approve' })).toMatch(/^http:\/\/localhost:8000\/v1\//);
});
