import { api } from './api';
import { isRefused } from './errors';

/** The fields whose last change got no answer, by path. They may have been recorded, so the next try names them too. */
const unanswered = new Map<string, readonly string[]>();

/** Sends what a form has changed in a record since it was opened. Others may have changed the rest. */
export async function putChanges(path: string, before: object, now: object): Promise<unknown> {
  const known = new Map<string, unknown>(Object.entries(before));
  const tried = unanswered.get(path) ?? [];
  const changed = Object.entries(now).filter(
    ([field, value]) => tried.includes(field) || JSON.stringify(value) !== JSON.stringify(known.get(field)),
  );
  unanswered.set(
    path,
    changed.map(([field]) => field),
  );
  try {
    const { data } = await api.put<unknown>(path, Object.fromEntries(changed));
    unanswered.delete(path);
    return data;
  } catch (error) {
    // That says nothing about earlier tries, which may have held something else.
    if (isRefused(error, tried.length > 0)) unanswered.set(path, tried);
    throw error;
  }
}
