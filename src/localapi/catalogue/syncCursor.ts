import { firstParam } from '@/localapi/core/params';
import type { Query } from '@/localapi/core/Router';

/** Covers changes that were timestamped just before the reply, but stored after it. */
const MARGIN = 5000;

/** The register sends this back as `since` in its next request. */
export function serverTime(): string {
  return new Date(Date.now() - MARGIN).toISOString();
}

/** The time since which the register wants the changes, or null if it names none. */
export function readSince(query: Query): number | null {
  const since = Date.parse(firstParam(query.since) ?? '');
  return Number.isNaN(since) ? null : since;
}

/** A cursor from a clock that was ahead is useless, so everything that ever changed is sent again. */
export function startOfChanges(since: number): number {
  return since > Date.now() ? 0 : since;
}
