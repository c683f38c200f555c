import { firstParam } from '@/localapi/core/params';
import type { Query } from '@/localapi/core/Router';

/** Covers changes whose moment was taken just before the reply, but which were stored after it. */
const MARGIN = 5000;

/** What the register sends back as `since` with its next request. */
export function serverTime(): string {
  return new Date(Date.now() - MARGIN).toISOString();
}

/** The moment after which the register wants the changes, or null when it names none. */
export function readSince(query: Query): number | null {
  const since = Date.parse(firstParam(query.since) ?? '');
  return Number.isNaN(since) ? null : since;
}

/** A cursor from a clock that ran ahead tells nothing: everything that ever changed is sent again. */
export function startOfChanges(since: number): number {
  return since > Date.now() ? 0 : since;
}
