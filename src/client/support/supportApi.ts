import axios, { type AxiosInstance } from 'axios';

import { api } from '@/client/http/api';
import { ENV } from '@/client/http/env';
import { sendToServer } from '@/client/http/sendToServer';
import { getOfflineStack } from '@/client/register/offlineStack';
import { isLocalBackend } from '@/rules/activeMode';
import { newId } from '@/rules/newId';

/** Stores the id by which support knows a device without an account. It is removed with the shop's data. */
const KEY = 'local:support_chat';

/** In local mode `api` never leaves the device, and its session means nothing to a server. */
const deviceApi = axios.create({
  baseURL: ENV.apiUrl,
  headers: { Accept: 'application/json' },
  timeout: 20_000,
  adapter: sendToServer,
});

let naming: Promise<string> | undefined;

deviceApi.interceptors.request.use(async (config) => {
  naming ??= nameDevice().finally(() => (naming = undefined));
  config.headers.set('Authorization', `Bearer ${await naming}`);
  return config;
});

export function supportApi(): AxiosInstance {
  return isLocalBackend() ? deviceApi : api;
}

/** In local mode, no server is asked anything until somebody opens the chat. */
export async function hasOpenedChat(): Promise<boolean> {
  const { store } = await getOfflineStack();
  return (await store.getValue(KEY)) !== null;
}

async function nameDevice(): Promise<string> {
  const { store } = await getOfflineStack();
  const known = await store.getValue(KEY);
  if (known !== null) return known;
  const id = newId();
  await store.setValue(KEY, id);
  return id;
}
