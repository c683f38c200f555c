import {
  dehydrate,
  hydrate,
  type DehydratedState,
  type Query,
  type QueryCacheNotifyEvent,
  type QueryKey,
} from '@tanstack/react-query';

import { isAnswer } from '@/client/http/errors';

import type { CachePersister } from './createKvPersister';
import { isFromFuture, queryClient } from './queryClient';

/** The families of results that are shown after a restart until fresh ones arrive. */
export const PERSISTED_ROOTS = [
  'customers',
  'invoices',
  'payment-methods',
  'stock',
  'reports',
  'dashboard',
  'products',
] as const;
export const CACHE_MAX_AGE_MS = 86_400_000;

/** Each search leaves results of its own. Keeping the latest is enough, and a phone writes those quickly. */
const MOST_QUERIES = 50;

const CHANGES = new Set(['success', 'error', 'invalidate', 'setState']);

export function shouldPersistQuery([root]: QueryKey): boolean {
  return PERSISTED_ROOTS.some((persisted) => persisted === root);
}

/**
 * Restores what was saved for the same owner, whom the buster identifies, and saves changes from then on. Nobody waits
 * for this: data that is needed in the meantime is fetched. Call the result to stop it.
 */
export function persistCache(persister: CachePersister, buster: string): () => void {
  let isOpen = true;

  async function restore() {
    const saved = await persister.restoreClient();
    if (isOpen && saved?.buster === buster) hydrate(queryClient, inTime(saved.clientState as Partial<DehydratedState>));
  }

  async function save() {
    await restored;
    if (isOpen) await persister.persistClient(() => copyFor(buster));
  }

  // A copy that can't be restored must not keep fresh results from being saved.
  const restored = restore().catch(() => {});
  const unsubscribe = queryClient.getQueryCache().subscribe((event) => {
    if (isChange(event)) save().catch(() => {});
  });
  return () => {
    isOpen = false;
    unsubscribe();
  };
}

/**
 * Each result has an age of its own. Those that were read while the clock was ahead count as very old, so that they never
 * replace fresh ones.
 */
function inTime({ queries = [], ...others }: Partial<DehydratedState>): Partial<DehydratedState> {
  const kept = queries.filter(isRecent);
  for (const query of kept) if (isFromFuture(query)) query.state.dataUpdatedAt = 1;
  return { ...others, queries: kept };
}

function isRecent({ state }: Pick<Query, 'state'>): boolean {
  return Date.now() - state.dataUpdatedAt <= CACHE_MAX_AGE_MS;
}

function isChange(event: QueryCacheNotifyEvent): boolean {
  if (!shouldPersistQuery(event.query.queryKey)) return false;
  return event.type === 'removed' || (event.type === 'updated' && CHANGES.has(event.action.type));
}

function copyFor(buster: string) {
  const { queries } = dehydrate(queryClient, {
    shouldDehydrateQuery: (query) => shouldPersistQuery(query.queryKey) && isKnown(query) && isRecent(query),
    shouldDehydrateMutation: () => false,
  });
  queries.sort((a, b) => b.state.dataUpdatedAt - a.state.dataUpdatedAt);
  const latest = queries.slice(0, MOST_QUERIES);
  // An error holds its request, with the session's token.
  for (const { state } of latest) Object.assign(state, { status: 'success', error: null, fetchFailureReason: null });
  return { buster, timestamp: Date.now(), clientState: { queries: latest } };
}

/** A refresh that got no answer leaves what was read before. A refusal by the server doesn't. */
function isKnown({ state: { data, error } }: Query): boolean {
  return data !== undefined && (error === null || !isAnswer(error));
}
