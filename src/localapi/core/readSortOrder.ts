import { num } from '@/rules/wire';

import { assertSafe } from './assertSafe';

/** The position of a record in its list. */
export function readSortOrder(value: unknown): number {
  const order = num(value);
  assertSafe('sort_order', order);
  return order;
}
