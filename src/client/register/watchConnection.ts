import { isAxiosError } from 'axios';

import { api } from '@/client/http/api';
import { isAnswer, OthersReplyError } from '@/client/http/errors';
import { watchNetwork } from '@/platform/network';

import { drainNow } from './offlineSales';
import { catalog } from './offlineStack';
import { ANSWER_MS, fetchPriceSnapshot } from './sales';
import { useSyncStatus } from '@/client/http/useSyncStatus';

const DRAIN_INTERVAL_MS = 15_000;
/** How long a request may wait before the connection is checked, which takes up to `ANSWER_MS` more. */
const PATIENCE_MS = 3000;

/** Keeps `online` up to date, and sends waiting sales. Call the result to stop it. */
export function watchConnection(): () => void {
  let asking: Promise<void> | null = null;
  /** How often the network has come or gone. */
  let changes = 0;
  let replies = 0;
  /** Requests that are on their way then may still fail, and say nothing about whatever comes next. */
  let stopped = false;

  /** Only a small request gives a reliable answer: a large one may have failed for its size. */
  function ask(): void {
    if (stopped) return;
    asking ??= askNow().finally(() => {
      asking = null;
    });
  }

  /**
   * An answer says nothing about a network that has come or gone since the question, so it is asked again. So it is if
   * only others were answered: on a slow line, it may still have waited behind them.
   */
  async function askNow(): Promise<void> {
    const before = changes;
    const heard = replies;
    const answered = await isAnswered();
    if (stopped) return;
    if (changes === before && (answered || replies === heard)) useSyncStatus.getState().setOnline(answered);
    else await askNow();
  }

  const waiting = new Map<unknown, ReturnType<typeof setTimeout>>();
  const endWait = (request: unknown) => {
    clearTimeout(waiting.get(request));
    waiting.delete(request);
  };
  const sent = api.interceptors.request.use((request) => {
    const look = () => {
      endWait(request);
      if (useSyncStatus.getState().online) ask();
    };
    waiting.set(request, setTimeout(look, PATIENCE_MS));
    return request;
  });
  const answered = api.interceptors.response.use(
    (reply) => {
      replies += 1;
      endWait(reply.config);
      if (!useSyncStatus.getState().online) ask();
      return reply;
    },
    (error: unknown) => {
      if (isAxiosError(error)) endWait(error.config);
      // No answer while online, or one while offline.
      if (isAnswer(error) !== useSyncStatus.getState().online) ask();
      throw error;
    },
  );
  const stopNetwork = watchNetwork((isReachable) => {
    changes += 1;
    if (!isReachable) useSyncStatus.getState().setOnline(false);
    else if (!useSyncStatus.getState().online) ask();
  });
  const stopStatus = useSyncStatus.subscribe(({ online }, before) => {
    if (online && !before.online) sendAndRefresh();
  });
  const timer = setInterval(() => {
    const { online, pending, refused } = useSyncStatus.getState();
    if (!online) ask();
    else if (pending > refused) void drainNow();
  }, DRAIN_INTERVAL_MS);

  return () => {
    stopped = true;
    clearInterval(timer);
    stopStatus();
    stopNetwork();
    api.interceptors.request.eject(sent);
    api.interceptors.response.eject(answered);
    for (const request of waiting.keys()) endWait(request);
    useSyncStatus.setState(useSyncStatus.getInitialState());
  };
}

/** After signing in, and whenever the connection is back. */
export function sendAndRefresh(): void {
  void drainNow();
  void catalog.sync();
}

async function isAnswered(): Promise<boolean> {
  try {
    await fetchPriceSnapshot({ timeout: ANSWER_MS });
    return true;
  } catch (error) {
    // A refusal is an answer too.
    return error instanceof OthersReplyError || isAnswer(error);
  }
}
