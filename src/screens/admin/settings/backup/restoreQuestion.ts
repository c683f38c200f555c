import { counted, fmt } from '@/rules/fmt';

const REPLACES = 'This REPLACES all current data on this device with the backup. This cannot be undone.';
/** A changed file may hold any number of them, with names of any length. */
const NAMES_SHOWN = 10;
const LONGEST_NAME = 60;

/** Whoever holds all rights afterwards is named: a changed backup can make an owner of anybody. */
export function restoreQuestion(owners: readonly string[]): string {
  if (owners.length === 0) return REPLACES;
  const names = owners.slice(0, NAMES_SHOWN).map((name) => name.trim().replace(/\s+/g, ' ').slice(0, LONGEST_NAME));
  const others = owners.length - names.length;
  const more = others > 0 ? ` and ${fmt.count(others)} more` : '';
  return `${REPLACES}\n\nThe backup has ${counted(owners.length, 'active owner')}: ${names.join(', ')}${more}.`;
}
