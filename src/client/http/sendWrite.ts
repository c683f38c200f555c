import type { AxiosAdapter, AxiosPromise, InternalAxiosRequestConfig } from 'axios';

import { ownerOf } from '@/client/session/ownerOf';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { newId } from '@/rules/newId';

import { isBusy, isLost, isRefused, UnconfirmedError } from './errors';
import { server } from './server';
import { useSyncStatus } from './useSyncStatus';

const PAUSE_MS = 1000;
const KEPT_MS = 600_000;
/** A phone stands still while its screen is off. After that long, somebody else may have entered the same. */
const LATE_MS = 60_000;

/**
 * The last write that got no answer, and its key. Any other write ends it, because the same may be meant anew then:
 * somebody is deactivated, activated, and deactivated again. So does time, in which others may have undone it.
 */
let unanswered: { write: string; key: string; at: number } | null = null;

/**
 * Gives a write a key, under which the server records it once, and keeps the key until there is an answer. Forms that
 * add something bring their own.
 */
export async function sendWrite(config: InternalAxiosRequestConfig, send = server): AxiosPromise {
  if (config.headers.has('Idempotency-Key')) return sendTwice(config, send);
  const write = describe(config);
  const isAgain = unanswered?.write === write && Date.now() - unanswered.at < KEPT_MS;
  const key = unanswered && isAgain ? unanswered.key : newId();
  unanswered = null;
  config.headers.set('Idempotency-Key', key);
  try {
    return await sendTwice(config, send);
  } catch (error) {
    if (!isRefused(error, isAgain)) unanswered = { write, key, at: Date.now() };
    throw isAgain && isBusy(error) ? new UnconfirmedError(config) : error;
  }
}

const isOnline = () => useSyncStatus.getState().online;

/** If only the answer got lost, the server repeats it. So nobody is told that something failed which was recorded. */
async function sendTwice(config: InternalAxiosRequestConfig, send: AxiosAdapter): AxiosPromise {
  const began = Date.now();
  try {
    return await send(config);
  } catch (error) {
    if (!isLost(error)) throw error;
  }
  if (isOnline()) await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  if (!isOnline() || Date.now() - began > LATE_MS) throw new UnconfirmedError(config);
  return send(config).catch((error: unknown) => {
    throw isRefused(error, true) ? error : new UnconfirmedError(config, error);
  });
}

/** Equal for the same request of the same person. A file can't be compared, so it never equals another. */
function describe({ method, url, params, data, headers }: InternalAxiosRequestConfig): string {
  const content: unknown = typeof data === 'object' ? newId() : data;
  const owner = ownerOf(useTerminalAuth.getState());
  return JSON.stringify([owner, headers.get('X-Branch-Id'), method, url, params, content]);
}
