import { record, str } from './wire';

/** A person in a reply, by whatever is known of their name. */
export function personName(wire: unknown): string | null {
  const { first_name, last_name } = record<{ first_name: string; last_name: string }>(wire);
  return [str(first_name), str(last_name)].filter((part) => part !== null).join(' ') || null;
}
