import axios from 'axios';

import { EP } from '@/client/http/endpoints';
import { ENV } from '@/client/http/env';
import { apiErrorCode, apiErrorMessage, apiErrorStatus } from '@/client/http/errors';
import { sendToServer } from '@/client/http/sendToServer';
import type { AuthUser } from '@/rules/records/AuthUser';
import { record, str } from '@/rules/wire';

import { readAuthUser } from './readAuthUser';

export type LoginResult = { ok: true } | { ok: false; message: string; status?: number; errorCode?: string };

export type Credentials = { email: string; password: string } | { credential: string };

/** These requests carry no session, because the person is only signing in. */
const client = axios.create({
  baseURL: ENV.apiUrl,
  headers: { Accept: 'application/json' },
  timeout: 15_000,
  adapter: sendToServer,
});

export async function requestSession(
  tenant: string,
  credentials: Credentials,
  force: boolean,
): Promise<{ token: string; user: AuthUser }> {
  const path = 'credential' in credentials ? EP.AUTH.LOGIN_GOOGLE : EP.AUTH.LOGIN;
  const { data } = await client.post<unknown>(path, { ...credentials, force }, { headers: { 'X-Tenant': tenant } });
  const reply = record<{ token: string; user: unknown }>(data);
  const token = str(reply.token);
  const user = readAuthUser(reply.user);
  if (token === null || !user) throw new Error('Signed in, but the response was missing account details.');
  return { token, user };
}

export async function requestSignOut(token: string, tenant: string | null): Promise<void> {
  await client.post(EP.AUTH.LOGOUT, undefined, {
    // The next sign-in waits for it.
    timeout: 5000,
    headers: { Authorization: `Bearer ${token}`, 'X-Tenant': tenant ?? '' },
  });
}

export function refusedLogin(error: unknown): LoginResult {
  return {
    ok: false,
    message: apiErrorMessage(error, ENV.apiUrl),
    status: apiErrorStatus(error),
    errorCode: apiErrorCode(error),
  };
}
