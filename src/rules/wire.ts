import { isObject } from './jsonObject';

/** A record from outside. The types check the names of its fields, but every value can be missing or anything else. */
export type Untrusted<T> = { readonly [K in keyof T]?: [Inner<T[K]>] extends [never] ? unknown : Part<Inner<T[K]>> };

/** Amounts of money are numbers, though their type also looks like that of an object. */
type Inner<Value> = Extract<Exclude<Value, number>, object>;

/** The value of a field that should contain a record or a list. It tells `record` and `rows` the type to expect. */
interface Part<T> {
  readonly [inner]?: T;
}

declare const inner: unique symbol;

/** One page of a list as the screens keep it. */
export interface Page<T> {
  rows: T[];
  page: number;
  lastPage: number;
  total: number;
  /** How many rows a full page holds, where the list is told. */
  perPage?: number;
}

/** A value of a reply as a number. Anything that isn't a finite number counts as 0, and so do objects and lists. */
export function num(value: unknown): number {
  const number = typeof value === 'object' ? 0 : Number(value);
  return Number.isFinite(number) ? number : 0;
}

/** A text of a reply as it is, or null if it is blank or not a text. */
export function str(value: unknown): string | null {
  return typeof value === 'string' && value.trim() !== '' ? value : null;
}

/** A value of a reply as text. A missing one gives an empty text. */
export function text(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' || typeof value === 'boolean' ? String(value) : '';
}

export function numOrNull(value: unknown): number | null {
  return value === null || value === undefined ? null : num(value);
}

/**
 * A reply's object, or an empty one in place of anything else. `T` says which record it should be: without that, no
 * field can be read. For a field of another record, `T` is already known.
 */
export function record<T>(value: Part<T> | null | undefined): Untrusted<T>;
export function record<T>(value: unknown): Untrusted<T>;
export function record<T>(value: unknown): Untrusted<T> {
  return (isObject(value) ? value : {}) as Untrusted<T>;
}

type Filled<Row> = { [Field in keyof Row]: null extends Row[Field] ? Exclude<Row[Field], null> | '' : Row[Field] };

/** A record for its form, which holds an empty text for whatever is missing. */
export function withBlanks<Row extends object>(row: Row): Filled<Row> {
  return Object.fromEntries(Object.entries(row).map(([field, value]) => [field, value ?? ''])) as Filled<Row>;
}

/** A list of objects in a reply. Anything else gives an empty list. */
export function rows<T>(value: Part<readonly T[]> | null | undefined): Untrusted<T>[];
export function rows<T>(value: unknown): Untrusted<T>[];
export function rows<T>(value: unknown): Untrusted<T>[] {
  return Array.isArray(value) ? value.map((row) => record<T>(row)) : [];
}

/** The list in a reply, either under `data` or as the whole reply. */
export function listOf<T>(reply: unknown): Untrusted<T>[] {
  return rows(Array.isArray(reply) ? reply : record<Envelope>(reply).data);
}

/** The name of a record that is part of another, such as an order's customer or a lot's warehouse. */
export function nameOf(value: unknown): string | null {
  return str(record<{ name: string }>(value).name);
}

export function bool(value: unknown, fallback: boolean): boolean {
  if (value === null || value === undefined) return fallback;
  return value === true || value === 1 || value === '1' || value === 'true';
}

interface Envelope {
  data: unknown;
  current_page: number;
  last_page: number;
  total: number;
}

/** Reads a page of a list, or a plain list. Reports put the paging under `meta`: see `metaPageOf`. */
export function pageOf<T>(reply: unknown, row: (raw: unknown) => T): Page<T> {
  const envelope = record<Envelope>(reply);
  const raw: unknown[] = [envelope.data, reply].find((list) => Array.isArray(list)) ?? [];
  return {
    rows: raw.map((entry) => row(entry)),
    page: num(envelope.current_page) || 1,
    lastPage: num(envelope.last_page) || 1,
    total: num(envelope.total) || raw.length,
  };
}

/** Reads a page of a list whose paging is under `meta`, as in reports. */
export function metaPageOf<T>(reply: unknown, row: (raw: unknown) => T): Page<T> {
  const { data, meta } = record<{ data: unknown; meta: unknown }>(reply);
  return pageOf({ ...record(meta), data }, row);
}
