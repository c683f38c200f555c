import type { InternalAxiosRequestConfig } from 'axios';

import type { JsonObject } from '@/rules/jsonObject';

import type { Query } from './Router';

type Param = string | number | boolean | null | undefined;

export function splitUrl({ url = '', baseURL = '', params }: InternalAxiosRequestConfig): {
  path: string;
  query: Query;
} {
  const [pathText = '', queryText = ''] = withoutServer(url, baseURL).split('?');
  const query: Query = Object.create(null);
  for (const [name, value] of new URLSearchParams(queryText)) append(query, name, value);
  for (const [name, value] of Object.entries<Param | Param[]>(params ?? {})) {
    for (const element of [value].flat()) {
      if (element !== null && element !== undefined) append(query, name, String(element), Array.isArray(value));
    }
  }
  return { path: `/${pathText.replace(/^\/+/, '')}`, query };
}

/** The parsed JSON body or the multipart form. A request has at most one of them. */
export function parseBody(data: unknown): { body: JsonObject; form: FormData | null } {
  if (data instanceof FormData) return { body: {}, form: data };
  return { body: readBody(data), form: null };
}

export function lowerHeaders(headers: InternalAxiosRequestConfig['headers']): Record<string, string> {
  const lower: Record<string, string> = Object.create(null);
  for (const [name, value] of Object.entries(headers.toJSON())) {
    if (value !== null && value !== undefined) lower[name.toLowerCase()] = String(value);
  }
  return lower;
}

function withoutServer(url: string, baseURL: string): string {
  if (baseURL !== '' && url.startsWith(baseURL)) return url.slice(baseURL.length);
  return /^https?:\/\//i.test(url) ? url.replace(/^https?:\/\/[^/?]*/i, '').replace(/^\/api\/v\d+(?=[/?]|$)/, '') : url;
}

/** A name that ends in "[]" is always a list, even with a single value. */
function append(query: Query, name: string, value: string, isList = false): void {
  const key = name.replace(/\[\]$/, '');
  const known = query[key];
  if (known === undefined) query[key] = isList || key !== name ? [value] : value;
  else query[key] = [known, value].flat();
}

function readBody(data: unknown): JsonObject {
  if (typeof data !== 'string') return hasFields(data) ? data : {};
  try {
    const value: unknown = JSON.parse(data);
    return hasFields(value) ? value : {};
  } catch {
    return {};
  }
}

/** A list is passed on unchanged. */
function hasFields(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null;
}
