import { replaceEqualDeep, useMutation, type QueryKey, type UseMutationOptions } from '@tanstack/react-query';
import { useEffect, useState } from 'react';

import { apiErrorMessage, OthersReplyError } from '@/client/http/errors';
import { useSyncStatus } from '@/client/http/useSyncStatus';
import { dismissErrors, notify } from '@/platform/notices';
import { newId } from '@/rules/newId';

import { queryClient } from './queryClient';
import { giveUpTry, KeptBackError, sendOnce } from './sendOnce';

/** A title, or a title and the line below it. */
type Words = string | readonly [title: string, text: string];

/** Null where the screen itself tells how it went; a function's null keeps quiet about a success alone. */
type SuccessText<Input, Result> = Words | ((result: Result, input: Input) => Words | null) | null;

/** The keys of a change on the server that no query shows. */
export const UNSEEN: readonly QueryKey[] = [['unseen']];

/** For a write whose success shows by itself. */
export const quietly = () => null;

/** A title, or one that depends on the refusal. The line below it is the refusal's own. */
type FailureText<Input> = string | ((error: Error, input: Input) => string);

/**
 * The write action of the screens: it sends the request, refreshes what the keys begin, and tells how it went.
 * `mutate` starts it, with callbacks for that one start if need be; `isPending` says that it runs.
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
    /** For who gives up after a failure: only the answer may have got lost, and what was sent counts. */
    seeWhatBecame: () => {
      if (write.isError) refresh(keys);
    },
  };
}

/** A change was asked for while the server can't be reached. Nothing was sent. */
class OfflineError extends Error {
  override message = 'Reconnect, then try again.';
}

/**
 * For what is decided with one press, and may come too late: a failure refreshes too, and shows what became of it
 * meanwhile, or that only the answer got lost.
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

/**
 * For a form that adds something. Where its record exists already, it is changed as often as it is sent; everything else
 * goes under a key, and is recorded once. `what` tells apart what forms add: see `sendOnce`.
 */
export function useWriteOnce<Input extends object, Result>(
  what: string,
  run: (input: Input, key: string) => Promise<Result>,
  keys: readonly QueryKey[],
  success: SuccessText<Input, Result>,
  failure?: FailureText<Input>,
) {
  useEffect(() => () => giveUpTry(what), [what]);
  const runOnce = (input: Input) =>
    'id' in input && input.id !== undefined ? run(input, newId()) : sendOnce(what, input, run);
  return useWrite(runOnce, keys, success, failure);
}

export function writeOptions<Input, Result>(
  run: (input: Input) => Promise<Result>,
  keys: readonly QueryKey[],
  success: SuccessText<Input, Result>,
  failure: FailureText<Input> = 'Request failed',
  running = new Map<Input, Promise<Result>>(),
): UseMutationOptions<Result, Error, Input> {
  return {
    // Two quick taps both come before the button shows that it is busy: the second shares what the first has sent.
    // `replaceEqualDeep` gives back the first of two equal inputs. Files are equal only when they are the same one.
    mutationFn: async (input) => {
      // Without keys it changes nothing on the server: it prints, shares, or is kept on this device.
      if (keys.length > 0 && !useSyncStatus.getState().online) throw new OfflineError();
      for (const [sent, result] of running) if (replaceEqualDeep(sent, input) === sent) return result;
      // What earlier tries said doesn't stand beside the answer to this one.
      if (keys.length > 0) dismissErrors();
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
      // Only the answer may have got lost: the next page reads anew, and so does this one for whoever wants to look first.
      refresh(keys, error instanceof KeptBackError ? 'active' : 'none');
      if (success === null || error instanceof OthersReplyError || error instanceof KeptBackError) return;
      if (error instanceof OfflineError) notify('error', 'Offline', error.message);
      else notify('error', typeof failure === 'string' ? failure : failure(error, input), apiErrorMessage(error));
    },
  };
}

/** Nobody waits for the fresh rows; a failure shows where they are read. */
function refresh(keys: readonly QueryKey[], refetchType: 'active' | 'none' = 'active'): void {
  for (const queryKey of keys) queryClient.invalidateQueries({ queryKey, refetchType }).catch(() => {});
}
