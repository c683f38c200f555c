import { AxiosHeaders, type AxiosAdapter, type AxiosResponse } from 'axios';

import type { AppDb } from '@/devicedb/AppDb';
import { createAdapter } from '@/localapi/core/adapter';
import type { SessionUser } from '@/localapi/core/SessionUser';

import { serverRoutes } from './serverRoutes';

const router = serverRoutes();

/** Whoever stands at a till may send its last cart again. */
const CARTS = new Set(['/pos/transactions', '/orders/complete']);

/** The answers to what was recorded, by sender, key and content. */
const recorded = new Map<string, Promise<AxiosResponse>>();

/**
 * Answers as a server: a write that arrives again, even while the first is still being recorded, gets the same answer.
 * It has to come from the same person with the same content. Refusals aren't kept.
 */
export function createServerAdapter(
  db: AppDb,
  getUser: () => SessionUser | null | Promise<SessionUser | null>,
): AxiosAdapter {
  const answer = createAdapter(db, router, getUser);
  return async (config) => {
    const { method, url = '', data } = config;
    const headers = new AxiosHeaders(config.headers);
    const key = headers.get('Idempotency-Key');
    if (typeof key !== 'string') return answer(config);
    const sender = (await getUser())?.id ?? String(headers.get('Authorization'));
    // Routes derive the id of a new record from the key.
    if (!CARTS.has(url)) headers.set('Idempotency-Key', `${sender} ${key}`);
    const write = JSON.stringify([sender, key, method, url, contentOf(data)]);
    const earlier = recorded.get(write);
    if (earlier) return earlier;
    const reply = answer({ ...config, headers });
    recorded.set(write, reply);
    const isKept = await reply.then(
      ({ status }) => status < 300,
      () => false,
    );
    if (!isKept) recorded.delete(write);
    return reply;
  };
}

/** Each try sends a form in other words: the boundary between its parts is made up anew. */
function contentOf(data: unknown): unknown {
  if (!(data instanceof FormData)) return data;
  return [...data].map(([name, value]) => [name, typeof value === 'string' ? value : [value.name, value.size]]);
}
