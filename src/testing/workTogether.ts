import { expect } from 'vitest';

import { api } from '@/client/http/api';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';

import { LOST } from './failures';
import { guest } from './guest';

/** In a list that somebody changes. */
export interface Item {
  id?: string;
  text: string;
}

/** What one person has open. */
export interface Form {
  open(): Promise<void>;
  items(): Item[];
  /** Puts a text in the place of an item. Null removes it. */
  put(at: number, text: string | null): void;
  /** False if others have changed something first, which the form shows now. */
  save(): Promise<boolean>;
}

const textsOf = (items: readonly Item[]) => items.map(({ text }) => text).sort();

/** What becomes of a request. */
const FATES = ['answered', 'answered', 'lost', 'recorded without an answer'] as const;

/**
 * Somebody changes a list for a while, on a line that loses requests and answers, and has stored what their form shows.
 * Of several people, each types texts of their own: none may vanish, double or come back unless somebody wants it.
 */
export async function workTogether(
  roll: (sides: number) => number,
  forms: readonly Form[],
  list: () => Promise<Item[]>,
  fates: readonly (typeof FATES)[number][] = FATES,
): Promise<void> {
  const isAlone = forms.length === 1;
  const people = forms.map((form, index) => ({
    form,
    user: guest({ id: String(index) }),
    isOpen: false,
    /** By their own hand, as far as they can't know that it is stored. */
    typed: new Set<string>(),
    removed: new Set<string | undefined>(),
  }));
  const everStored = new Set<string>();
  for (let step = 0; step < 20; step += 1) {
    const before = await list();
    // Somebody has to begin.
    const person = people[before.length === 0 ? 0 : roll(people.length)]!;
    const { form, typed, removed } = person;
    useTerminalAuth.setState({ user: person.user });
    if (!person.isOpen) await form.open();
    person.isOpen = true;
    const items = form.items();
    if (items.length > 0 && roll(3) === 0) {
      const fate = fates[roll(fates.length)]!;
      const isSaved = await under(fate, () => form.save());
      const after = textsOf(await list());
      // Nobody is told of their own changes.
      if (isAlone) expect(isSaved).not.toBe(false);
      if (isAlone && (isSaved || after.join() !== textsOf(before).join())) expect(after).toEqual(textsOf(items));
      else if (after.join() !== textsOf(before).join()) {
        const isLost = ({ id, text }: Item) => !after.includes(text) && !removed.has(text) && !removed.has(id);
        expect({
          lost: before.filter(isLost),
          back: after.filter((text) => !textsOf(before).includes(text) && !typed.has(text)),
          doubled: after.filter((text, index) => after.indexOf(text) !== index),
          notSaved: [...typed].filter((text) => !after.includes(text) && !everStored.has(text)),
        }).toEqual({ lost: [], back: [], doubled: [], notSaved: [] });
      }
      for (const text of after) everStored.add(text);
      if (isSaved === undefined) continue;
      for (const text of after) typed.delete(text);
      if (isSaved) removed.clear();
      person.isOpen = !isSaved;
      continue;
    }
    // Some type again what they have removed. With an id, that would be something else.
    const isBack = !isAlone && roll(5) === 0 && items.every(({ id }) => id === undefined);
    const back = isBack && [...removed].find((gone) => gone !== undefined && everStored.has(gone));
    const at = back ? items.length : roll(items.length + 1);
    const old = items[at];
    const text = back || (roll(4) === 0 ? null : String(isAlone ? 8 + roll(4) : step + 1));
    if (!old && text === null) continue;
    form.put(at, text);
    for (const gone of old ? [old.text, old.id] : []) {
      removed.add(gone);
      typed.delete(gone ?? '');
    }
    if (text !== null) {
      typed.add(text);
      removed.delete(text);
    }
  }
  useTerminalAuth.setState({ user: null });
}

/** Undefined if nobody knows what became of it. */
export async function under<Result>(
  fate: (typeof FATES)[number],
  save: () => Promise<Result>,
): Promise<Result | undefined> {
  const answer = api.defaults.adapter;
  if (typeof answer !== 'function') throw new Error('Nobody answers.');
  api.defaults.adapter = async (request) => {
    if (fate === 'lost') throw LOST;
    const reply = await answer(request);
    if (fate !== 'answered' && request.method !== 'get') throw LOST;
    return reply;
  };
  try {
    return await save();
  } catch (error) {
    if (error !== LOST) throw error;
    return undefined;
  } finally {
    api.defaults.adapter = answer;
  }
}
