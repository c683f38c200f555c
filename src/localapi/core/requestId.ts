import { hashRounds } from '@/platform/hashRounds';
import { newId } from '@/rules/newId';

import { str } from './params';
import type { RouteContext } from './Router';

/**
 * The id of the record that a request makes. It follows from the request's key: when the request comes again, the
 * record is there.
 */
export async function requestId({ headers, path }: RouteContext): Promise<string> {
  const key = str(headers['idempotency-key']);
  if (key === null) return newId();
  const hash = await hashRounds(path, key, 1);
  return hash.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12}).*$/, '$1-$2-$3-$4-$5');
}
