import { DAY, isValidDayKey, phDayStartUtc } from '@/rules/businessTime';

import type { Query } from './Router';

/** Beyond this, the offset of a page's first row is no longer a whole number for SQLite. */
const LAST_PAGE = 1e12;

/** Longer than any stored name. SQLite refuses patterns over 50,000 bytes. */
const LONGEST_SEARCH = 10_000;

export interface PageEnvelope<T> {
  data: T[];
  current_page: number;
  last_page: number;
  per_page: number;
  total: number;
  from: number | null;
  to: number | null;
}

export interface MetaPage<T> {
  data: T[];
  meta: Pick<PageEnvelope<T>, 'current_page' | 'last_page' | 'per_page' | 'total'>;
}

export function bool(value: unknown): boolean {
  return value === 1 || value === true || value === '1' || value === 'true';
}

/** The trimmed text, or null if it is blank or not a text. */
export function trimmed(value: unknown): string | null {
  return (typeof value === 'string' && value.trim()) || null;
}

/** If a query parameter is repeated, the first one counts. */
export function firstParam<T>(value: T | T[] | undefined): T | undefined {
  return Array.isArray(value) ? value[0] : value;
}

/** From the start of the first day up to the start of the day after the last, exclusive. */
export function dayWindow(from: unknown, to: unknown): { from?: string; to?: string } {
  const first = dayStart(from);
  const last = dayStart(to);
  return {
    ...(first !== null && { from: new Date(first).toISOString() }),
    ...(last !== null && { to: new Date(last + DAY).toISOString() }),
  };
}

export function pageParams(query: Query, defaultPerPage = 25): { page: number; perPage: number } {
  const page = Number.parseInt(String(query.page), 10) || 1;
  const perPage = Number.parseInt(String(query.per_page), 10) || defaultPerPage;
  return { page: Math.min(Math.max(page, 1), LAST_PAGE), perPage: Math.min(Math.max(perPage, 1), 500) };
}

export function paginate<T>(data: T[], total: number, page: number, perPage: number): PageEnvelope<T> {
  const start = (page - 1) * perPage;
  return {
    data,
    current_page: page,
    last_page: lastPage(total, perPage),
    per_page: perPage,
    total,
    from: data.length > 0 ? start + 1 : null,
    to: data.length > 0 ? start + data.length : null,
  };
}

export function metaPage<T>(data: T[], total: number, page: number, perPage: number): MetaPage<T> {
  return { data, meta: { current_page: page, last_page: lastPage(total, perPage), per_page: perPage, total } };
}

/** The requested page of a list that is in memory. */
export function slicePage<T>(rows: readonly T[], query: Query, defaultPerPage = 25): PageEnvelope<T> {
  const { page, perPage } = pageParams(query, defaultPerPage);
  return paginate(rows.slice((page - 1) * perPage, page * perPage), rows.length, page, perPage);
}

/**
 * For `LIKE ? ESCAPE '!'`: finds the text literally, whatever characters it contains. LIKE only ignores the case of A
 * to Z, not of Ñ, so every letter beyond A to Z matches any character.
 */
export function likePattern(text: string): string {
  const signs = Array.from(text.slice(0, LONGEST_SEARCH), (sign) => {
    if ('!%_'.includes(sign)) return `!${sign}`;
    return sign > '\x7F' && sign.toLowerCase() !== sign.toUpperCase() ? '_' : sign;
  });
  return `%${signs.join('')}%`;
}

function lastPage(total: number, perPage: number): number {
  return Math.max(1, Math.ceil(total / perPage));
}

/** A day that doesn't exist sets no limit, like any unreadable text. */
function dayStart(value: unknown): number | null {
  const text: unknown = Array.isArray(value) ? value[0] : value;
  const dayKey = typeof text === 'string' ? text.slice(0, 10) : '';
  return isValidDayKey(dayKey) ? Date.parse(phDayStartUtc(dayKey)) : null;
}
