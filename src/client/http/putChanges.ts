import { keepWork, keepWorkNow, keptMap, ownName, personNow } from '@/client/session/keptWork';
import { isObject, type JsonObject } from '@/rules/jsonObject';
import { record, str } from '@/rules/wire';

import { api } from './api';
import { isRefused } from './errors';
import { mergeLists } from './mergeLists';
import { underKey } from './underKey';

/** What a form sends: its values, and those that it was opened with. */
export type Edited<Draft> = Draft & { opened?: Draft };

interface Route<Draft> {
  method?: 'put' | 'patch';
  /** For a route that replaces lists or resets what it doesn't receive: what the form would be opened with now. */
  read?: (draft: Draft) => Promise<Draft | undefined>;
  /** The fields that such a route resets, if not all. */
  resets?: readonly string[];
  choices?: Choices;
}

/** Groups of fields that mean nothing without each other, such as a unit and its size. */
type Choices = readonly (readonly string[])[];

/** What the backend receives of a draft. */
type BodyOf<Draft> = (draft: Draft) => object;

/** By which field the entries of a list are told apart: a record's, or a price's. */
type Entry = Record<'id' | 'price_level_id', string>;

/** What got no answer, by person and path. It may have been recorded. */
const unanswered = keptMap('changes', (tried): tried is readonly unknown[] => Array.isArray(tried));

/** By the values that a form was opened with: where it has sent its changes. */
const sentTo = new WeakMap<object, string>();

/** How the form of a record saves it: a new one whole, any other by its changes. It returns the backend's reply. */
export function saverOf<Draft extends { id?: string }>(
  list: string,
  one: (id: string) => string,
  body: BodyOf<Draft>,
  route?: Route<Draft>,
) {
  return async (draft: Edited<Draft>, key: string): Promise<unknown> =>
    draft.id === undefined
      ? (await api.post<unknown>(list, body(draft), underKey(key))).data
      : putChanges(one(draft.id), draft, body, route);
}

/** Sends what was changed in a form since it was opened. Others may have changed the rest. */
export async function putChanges<Draft extends object>(
  path: string,
  draft: Edited<Draft>,
  body: BodyOf<Draft>,
  { method = 'put', read, resets, choices }: Route<Draft> = {},
): Promise<unknown> {
  const person = personNow();
  const place = ownName(path);
  if (draft.opened) sentTo.set(draft.opened, place);
  const tried = unanswered.get(place) ?? [];
  const typed = body(draft);
  const stored = read && body((await read(draft)) ?? draft);
  const changes = changesIn(typed, draft.opened ? [body(draft.opened), ...tried] : [], stored, choices);
  const isSent = (field: string) => field in changes || (resets?.includes(field) ?? true);
  const data = Object.fromEntries(Object.entries({ ...stored, ...changes }).filter(([field]) => isSent(field)));
  unanswered.set(place, [...tried, typed]);
  keepWork(person);
  void keepWorkNow();
  try {
    const reply = await api[method]<unknown>(path, data);
    unanswered.delete(place);
    return reply.data;
  } catch (error) {
    // That says nothing about earlier tries, which may have held something else.
    if (isRefused(error, tried.length > 0)) unanswered.set(place, tried);
    throw error;
  } finally {
    keepWork(person);
  }
}

/**
 * For a form that is closed, with what it `sent` last: the next one shows what is stored by then. Other forms that are
 * open, and the same one after a lock, go on.
 */
export function giveUpChanges(sent: unknown): void {
  const { opened } = record<{ opened: object }>(sent);
  const place = isObject(opened) ? sentTo.get(opened) : undefined;
  if (place !== undefined && personNow() !== '' && unanswered.delete(place)) keepWork();
}

/**
 * What differs from any of the earlier versions. In a stored list, others may have changed other entries. Fields that
 * are one choice change together.
 */
export function changesIn<Body extends object>(
  now: Body,
  earlier: readonly unknown[],
  stored?: object,
  choices: Choices = [],
): Partial<Body> {
  const values = record<JsonObject>(now);
  const versionsOf = (field: string) => earlier.map((version) => record<JsonObject>(version)[field]);
  const changes = Object.entries(values).flatMap(([field, value]): [string, unknown][] => {
    const choice = choices.find((fields) => fields.includes(field)) ?? [field];
    if (!choice.some((each) => isChanged(values[each], versionsOf(each)))) return [];
    const before = versionsOf(field);
    if (isObject(value)) return [[field, changesIn(value, before)]];
    const latest = record<JsonObject>(stored)[field];
    return [[field, Array.isArray(latest) && Array.isArray(value) ? joinLists(latest, value, before) : value]];
  });
  return Object.fromEntries(changes) as Partial<Body>;
}

/** An entry is known by its id, or by its content: one whose answer got lost has an id that no version of mine has. */
function joinLists(stored: readonly unknown[], typed: readonly unknown[], before: readonly unknown[]): unknown[] {
  if (before.length === 0) return [...typed];
  const earlier = before.map((list): readonly unknown[] => (Array.isArray(list) ? list : []));
  const known = new Set([typed, ...earlier].flat().map(idOf));
  const nameOf = (entry: unknown) => {
    const id = idOf(entry);
    return id !== undefined && known.has(id) ? id : contentOf(entry);
  };
  return mergeLists(stored, typed, earlier, contentOf, nameOf);
}

function idOf(entry: unknown): string | undefined {
  const { id, price_level_id: levelId } = record<Entry>(entry);
  return str(id) ?? str(levelId) ?? undefined;
}

function contentOf(entry: unknown): string {
  return JSON.stringify(isObject(entry) ? { ...entry, id: undefined } : entry);
}

function isChanged(value: unknown, earlier: readonly unknown[]): boolean {
  return earlier.length === 0 || earlier.some((before) => JSON.stringify(before) !== JSON.stringify(value));
}
