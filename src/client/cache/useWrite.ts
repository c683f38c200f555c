import { useMutation, type QueryKey, type UseMutationOptions } from '@tanstack/react-query';

import { apiErrorMessage } from '@/client/http/errors';
import { notify } from '@/platform/notices';

import { queryClient } from './queryClient';

type SuccessText<Input, Result> = string | ((result: Result, input: Input) => string);

/**
 * The write action of the screens: it sends the request, refreshes what the keys begin, and tells how it went.
 * `mutate` starts it, with callbacks for that one start if need be; `isPending` says that it runs.
 */
export function useWrite<Input = void, Result = unknown>(
  run: (input: Input) => Promise<Result>,
  keys: readonly QueryKey[],
  success: SuccessText<Input, Result>,
) {
  return useMutation(writeOptions(run, keys, success), queryClient);
}

export function writeOptions<Input, Result>(
  run: (input: Input) => Promise<Result>,
  keys: readonly QueryKey[],
  success: SuccessText<Input, Result>,
): UseMutationOptions<Result, Error, Input> {
  return {
    mutationFn: (input) => run(input),
    onSuccess: (result, input) => {
      // Nobody waits for the fresh rows; a failure shows where they are read.
      for (const queryKey of keys) queryClient.invalidateQueries({ queryKey }).catch(() => {});
      notify('success', typeof success === 'string' ? success : success(result, input));
    },
    onError: (error) => notify('error', 'Request failed', apiErrorMessage(error)),
  };
}
