import { isAxiosError } from 'axios';

import { api } from '@/client/http/api';
import { apiErrorStatus, isNetworkError, OthersReplyError } from '@/client/http/errors';
import { watchNetwork } from '@/platform/network';

import { drainNow, pinFreshSnapshot } from './offlineSales';
import { catalog } from './offlineStack';
import { fetchPriceSnapshot } from './sales';
import { useSyncStatus } from '@/client/http/useSyncStatus';

const DRAIN_INTERVAL_MS = 15_000;
const UNREACHED = new Set<number | undefined>([502, 503, 504]);

/** Keeps `online` true to what the server does, and sends what waits. The result ends it. */
export function watchConnection(): () => void {
  let asking: Promise<void> | null = null;

  /** Only a small request tells for sure: a large one may have failed for its size. */
  function ask(): void {
    asking ??= isAnswered()
      .then(useSyncStatus.getState().setOnline)
      .finally(() => {
        asking = null;
      });
  }

  const requests = api.interceptors.response.use(
    (reply) => {
      if (!useSyncStatus.getState().online) ask();
      return reply;
    },
    (error: unknown) => {
      // No answer while online, or one while offline.
      if (isSilence(error) === useSyncStatus.getState().online) ask();
      throw error;
    },
  );
  const stopNetwork = watchNetwork((isReachable) => {
    if (!isReachable) useSyncStatus.getState().setOnline(false);
    else if (!useSyncStatus.getState().online) ask();
  });
  const stopStatus = useSyncStatus.subscribe(({ online }, before) => {
    if (online && !before.online) sendAndRefresh();
  });
  // What is sold later without a connection must name the list that its prices come from.
  const stopPrices = catalog.lists.subscribe(({ products }, before) => {
    if (products !== before.products && useSyncStatus.getState().online) void pinFreshSnapshot();
  });
  const timer = setInterval(() => {
    const { online, pending, refused } = useSyncStatus.getState();
    if (!online) ask();
    else if (pending > refused) void drainNow();
  }, DRAIN_INTERVAL_MS);

  return () => {
    clearInterval(timer);
    stopPrices();
    stopStatus();
    stopNetwork();
    api.interceptors.response.eject(requests);
    useSyncStatus.setState(useSyncStatus.getInitialState());
  };
}

/** After signing in, and whenever the connection is back. */
export function sendAndRefresh(): void {
  void drainNow();
  void pinFreshSnapshot();
  void catalog.sync();
}

async function isAnswered(): Promise<boolean> {
  try {
    await fetchPriceSnapshot({ timeout: 5000 });
    return true;
  } catch (error) {
    // A refusal is an answer too.
    return error instanceof OthersReplyError || (isAxiosError(error) && !isSilence(error));
  }
}

/** Nobody has answered, or only somebody on the way who didn't reach the server either. */
function isSilence(error: unknown): boolean {
  return isNetworkError(error) || UNREACHED.has(apiErrorStatus(error));
}
