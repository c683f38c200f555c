import type { Query } from '@tanstack/react-query';

import { apiErrorStatus } from '@/client/http/errors';

/**
 * The `refetchInterval` of lists to choose from: an empty one doesn't tell that it couldn't be read. Waiting gives nobody
 * a permission.
 */
export function untilRead<Data, Key extends readonly unknown[]>({
  state,
}: Query<Data, Error, Data, Key>): number | false {
  return state.status === 'error' && apiErrorStatus(state.error) !== 403 ? 5000 : false;
}
