import { record, str } from './wire';

/** A person in a reply, by whatever is known of their name. */
export function personName(wire: unknown): string | null {
  const { first_name, last_name } = record(wire);
  return [str(first_name), str(last_name)].filter((part) => part !== null).join(' ') || null;
}
