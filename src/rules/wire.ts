import { isObject, type JsonObject } from './jsonObject';

/** One page of a list as the screens keep it. */
export interface Page<T> {
  rows: T[];
  page: number;
  lastPage: number;
  total: number;
}

/** A reply's value as a number; what is not finite counts as 0, and so does an object or a list. */
export function num(value: unknown): number {
  const number = typeof value === 'object' ? 0 : Number(value);
  return Number.isFinite(number) ? number : 0;
}

/** A reply's text as it stands, or null when it is blank or no text. */
export function str(value: unknown): string | null {
  return typeof value === 'string' && value.trim() !== '' ? value : null;
}

/** A reply's value written as text; nothing gives an empty one. */
export function text(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? String(value) : '';
}

export function numOrNull(value: unknown): number | null {
  return value === null || value === undefined ? null : num(value);
}

/** A reply's object, or an empty one in place of anything else. */
export function record(value: unknown): JsonObject {
  return isObject(value) ? value : {};
}

/** A reply's list of objects; what is no list has none. */
export function rows(value: unknown): JsonObject[] {
  return Array.isArray(value) ? value.map(record) : [];
}

export function bool(value: unknown, fallback: boolean): boolean {
  if (value === null || value === undefined) return fallback;
  return value === true || value === 1 || value === '1' || value === 'true';
}

/** Reads a paged reply or a bare list. A report's has its place under `meta`: see `metaPageOf`. */
export function pageOf<T>(reply: unknown, row: (raw: unknown) => T): Page<T> {
  const envelope = record(reply);
  const raw: unknown[] = [envelope.data, reply].find((list) => Array.isArray(list)) ?? [];
  return {
    rows: raw.map((entry) => row(entry)),
    page: num(envelope.current_page) || 1,
    lastPage: num(envelope.last_page) || 1,
    total: num(envelope.total) || raw.length,
  };
}

/** Reads a reply that tells under `meta` which page it is, as reports do. */
export function metaPageOf<T>(reply: unknown, row: (raw: unknown) => T): Page<T> {
  const { data, meta } = record(reply);
  return pageOf({ ...record(meta), data }, row);
}
