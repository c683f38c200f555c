import type { AppDb } from '@/devicedb/AppDb';
import type { JsonObject } from '@/rules/jsonObject';

import type { SessionUser } from './SessionUser';
import { UserError } from './UserError';

/** What a handler receives with a request. */
export interface RouteContext {
  db: AppDb;
  /**
   * The unlocked user as stored right now. When a manager enters a PIN, this is the manager for the rest of the
   * request.
   */
  user: SessionUser | null;
  method: string;
  path: string;
  params: Record<string, string>;
  query: Query;
  /** The JSON body; empty for a multipart request, whose parts are in `form`. */
  body: JsonObject;
  form: FormData | null;
  headers: Record<string, string>;
}

export type Query = Record<string, string | string[]>;

/** Plain data is sent with status 200, a `Reply` with its own status, and nothing becomes the message "OK". */
export type Handler = (context: RouteContext) => unknown;

interface Entry {
  method: string;
  segments: string[];
  handler: Handler;
}

export class Router {
  readonly #entries: Entry[] = [];

  route(method: string, pattern: string, handler: Handler): this {
    this.#entries.push({ method, segments: pieces(pattern), handler });
    return this;
  }

  get(pattern: string, handler: Handler): this {
    return this.route('get', pattern, handler);
  }

  post(pattern: string, handler: Handler): this {
    return this.route('post', pattern, handler);
  }

  put(pattern: string, handler: Handler): this {
    return this.route('put', pattern, handler);
  }

  patch(pattern: string, handler: Handler): this {
    return this.route('patch', pattern, handler);
  }

  delete(pattern: string, handler: Handler): this {
    return this.route('delete', pattern, handler);
  }

  /** The matching route with the most literal segments. Of equal ones, the one that was registered first. */
  resolve(method: string, path: string): { handler: Handler; params: Record<string, string> } | null {
    const asked = pieces(path);
    let best: Entry | null = null;
    let bestScore = -1;
    for (const entry of this.#entries) {
      if (entry.method !== method || entry.segments.length !== asked.length) continue;
      if (!entry.segments.every((segment, index) => isParameter(segment) || segment === asked[index])) continue;
      const score = entry.segments.filter((segment) => !isParameter(segment)).length;
      if (score > bestScore) [best, bestScore] = [entry, score];
    }
    if (!best) return null;
    const params: Record<string, string> = Object.create(null);
    for (const [index, segment] of best.segments.entries()) {
      if (isParameter(segment)) params[segment.slice(1)] = decoded(asked[index] ?? '');
    }
    return { handler: best.handler, params };
  }
}

function pieces(path: string): string[] {
  return path.split('/').filter((piece) => piece !== '');
}

function decoded(piece: string): string {
  try {
    return decodeURIComponent(piece);
  } catch {
    throw new UserError('The address of this request can’t be read.');
  }
}

function isParameter(segment: string): boolean {
  return segment.startsWith(':');
}
