import { replaceEqualDeep, useMutation, type QueryKey, type UseMutationOptions } from '@tanstack/react-query';
import { useEffect, useState } from 'react';

import { apiErrorMessage, apiErrorStatus, failureTitle, OthersReplyError } from '@/client/http/errors';
import { giveUpChanges } from '@/client/http/putChanges';
import { useSyncStatus } from '@/client/http/useSyncStatus';
import { dismissErrors, notify } from '@/platform/notices';

import { queryClient } from './queryClient';
import { giveUpTry, KeptBackError, LeftTryError, sendTry } from './sendTry';

/** A title, or a title with a text below it. */
type Words = string | readonly [title: string, text: string];

/** Null if the screen itself reports the result. If a function returns null, only the success is silent. */
type SuccessText<Input, Result> = Words | ((result: Result, input: Input) => Words | null) | null;

/** The keys of a change on the server that no query shows. */
export const UNSEEN: readonly QueryKey[] = [['unseen']];

/** For a write whose success is visible anyway. */
export const quietly = () => null;

/** A title, or one that depends on the refusal. The text below it is the refusal's own. */
type FailureText<Input> = string | ((error: Error, input: Input) => string);

/**
 * Writes of the screens: it sends the request, refreshes all queries whose keys start with the given ones, and reports
 * the result. `mutate` starts it, with callbacks for that one call if needed; `isPending` is true while it runs.
 */
export function useWrite<Input = void, Result = unknown>(
  run: (input: Input) => Promise<Result>,
  keys: readonly QueryKey[],
  success: SuccessText<Input, Result>,
  failure?: FailureText<Input>,
) {
  const [running] = useState(() => new Map<Input, Promise<Result>>());
  const write = useMutation(writeOptions(run, keys, success, failure, running), queryClient);
  return {
    ...write,
    /**
     * For someone who gives up after a failure: only the answer may have been lost, and the request may have counted.
     */
    seeWhatBecame: () => {
      giveUpChanges(write.variables);
      if (write.isError) refresh(keys);
    },
  };
}

/** A change was requested while the server can't be reached. Nothing was sent. */
class OfflineError extends Error {
  override message = 'Reconnect, then try again.';
}

/**
 * For decisions that take a single press and may come too late: a failure refreshes as well, and shows what has
 * happened in the meantime, or that only the answer was lost.
 */
export function useDecision<Input = void, Result = unknown>(
  run: (input: Input) => Promise<Result>,
  keys: readonly QueryKey[],
  success: SuccessText<Input, Result>,
  failure?: FailureText<Input>,
) {
  const runAndRefresh = async (input: Input) => {
    try {
      return await run(input);
    } catch (error) {
      refresh(keys);
      throw error;
    }
  };
  return useWrite(runAndRefresh, keys, success, failure);
}

/** For money that somebody else may have collected or used up meanwhile: a refusal refreshes as well. */
export async function orRefresh<Result>(reply: Promise<Result>, keys: readonly QueryKey[]): Promise<Result> {
  try {
    return await reply;
  } catch (error) {
    if (apiErrorStatus(error) === 422) refresh(keys);
    throw error;
  }
}

/**
 * For a form that adds a record: it is recorded once, however often it is sent. An input with an id changes a record that
 * exists, and may be sent again anyway. `what` is the kind of record, by which `sendTry` finds an earlier try.
 */
export function useAddition<Input extends object, Result, Made = undefined>(
  what: string,
  run: (input: Input, key: string, isAgain: boolean, at: number, made: Made) => Promise<Result>,
  keys: readonly QueryKey[],
  success: SuccessText<Input, Result>,
  failure?: FailureText<Input>,
  make?: (input: Input) => Made,
) {
  useEffect(() => () => giveUpTry(what), [what]);
  const runOnce = (input: Input) =>
    'id' in input && input.id !== undefined
      ? run(input, '', false, Date.now(), make?.(input) as Made)
      : sendTry(what, { ...input, opened: undefined }, run, make);
  const write = useWrite(runOnce, keys, success, failure);
  return {
    ...write,
    // A form may close while the page that sends for it stays open.
    seeWhatBecame: () => {
      giveUpTry(what);
      write.seeWhatBecame();
    },
  };
}

export function writeOptions<Input, Result>(
  run: (input: Input) => Promise<Result>,
  keys: readonly QueryKey[],
  success: SuccessText<Input, Result>,
  failure: FailureText<Input> = 'Request failed',
  running = new Map<Input, Promise<Result>>(),
): UseMutationOptions<Result, Error, Input> {
  return {
    // Both of two quick taps arrive before the button shows that it is busy: the second shares the first one's request.
    // `replaceEqualDeep` returns the first of two equal inputs. Files only count as equal if they are the same one.
    mutationFn: async (input) => {
      // Without keys it changes nothing on the server: it prints, shares, or saves something on this device.
      if (keys.length > 0 && !useSyncStatus.getState().online) throw new OfflineError();
      for (const [sent, result] of running) if (replaceEqualDeep(sent, input) === sent) return result;
      // The notices of earlier tries must not stay beside the result of this one.
      if (keys.length > 0 || success !== null) dismissErrors();
      const result = run(input).finally(() => running.delete(input));
      running.set(input, result);
      return result;
    },
    onSuccess: (result, input) => {
      refresh(keys);
      const words = typeof success === 'function' ? success(result, input) : success;
      if (words === null) return;
      const [title, text] = typeof words === 'string' ? [words] : words;
      notify('success', title, text);
    },
    onError: (error, input) => {
      // Only the answer may have been lost: the next page reads again, and so does this one for people who want to
      // check first.
      refresh(keys, error instanceof KeptBackError || error instanceof LeftTryError ? 'active' : 'none');
      if (success === null || error instanceof OthersReplyError || error instanceof KeptBackError) return;
      if (error instanceof OfflineError) notify('error', 'Offline', error.message);
      else {
        const title = typeof failure === 'string' ? failure : failure(error, input);
        notify('error', failureTitle(error, title), apiErrorMessage(error));
      }
    },
  };
}

/** Nobody waits for the fresh rows. If they can't be read, the failure shows in their place. */
function refresh(keys: readonly QueryKey[], refetchType: 'active' | 'none' = 'active'): void {
  for (const queryKey of keys) queryClient.invalidateQueries({ queryKey, refetchType }).catch(() => {});
}
