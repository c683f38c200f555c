import { api } from '@/client/http/api';
import { EP } from '@/client/http/endpoints';
import type { Pesos } from '@/rules/money';
import type { SearchGroupRecord, SearchHit } from '@/rules/records/SearchRecords';
import { num, numOrNull, record, rows, str, text, type Untrusted } from '@/rules/wire';

export interface SearchRow {
  id: string;
  title: string;
  subtitle: string | null;
  value: Pesos | null;
  status: string | null;
  /** What it is, in a word. */
  kind: string | null;
  /** The kind of page that shows it. */
  target: string;
}

export interface SearchGroup {
  type: string;
  /** There may be more than the rows that were sent. */
  count: number;
  rows: SearchRow[];
}

interface Search {
  text: string;
  /** Without one, everything is searched. */
  type?: string;
}

/** One after the other, because a search that finds nothing takes long in a big shop. */
let running: Promise<unknown> = Promise.resolve();

/** A search that nobody is waiting for any more is never sent. */
export function fetchGlobalSearch(search: Search, signal?: AbortSignal): Promise<SearchGroup[]> {
  const answer = running.then(() => {
    if (signal?.aborted) throw new Error('Nobody waits for this search.');
    return ask(search, signal);
  });
  running = answer.catch(() => {});
  return answer;
}

async function ask({ text: q, type }: Search, signal?: AbortSignal): Promise<SearchGroup[]> {
  const { data } = await api.get<unknown>(EP.SEARCH, { params: { q, ...(type && { type }) }, signal });
  return rows(record<{ groups: SearchGroupRecord[] }>(data).groups).map((group) => {
    const found = text(group.type);
    return { type: found, count: num(group.count), rows: rows(group.rows).map((row) => mapRow(row, found)) };
  });
}

function mapRow(row: Untrusted<SearchHit>, type: string): SearchRow {
  return {
    id: text(row.id),
    title: text(row.title),
    subtitle: str(row.subtitle),
    value: numOrNull(row.value),
    status: str(row.status),
    kind: str(row.kind),
    target: str(row.target) ?? type,
  };
}
