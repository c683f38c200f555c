/** Keys that follow each other within this time belong to one row. */
const PAUSE_MS = 400;
/** The same while no field has taken in any of them: nobody types there, so even a very slow scanner may. */
const LONG_PAUSE_MS = 1000;
/** A scanner needs less than this for a key, and a person more. */
const QUICK_MS = 100;
/** The shortest code that is recognised by its Enter. */
const SHORTEST_CODE = 6;
/** Part of a code that is recognised without it: fewer digits may be an amount that was pasted. */
const DIGITS = /\d{8}/;

/** What was typed without a pause. */
interface Row {
  text: string;
  /** What the field contained before, or null if no field has taken in the row. */
  before: string | null;
  keys: number;
  /** How many of them came right after the one before. */
  quick: number;
  from: number;
  at: number;
}

export interface Scan {
  code: string;
  /** What the field contained before, or null if it has taken in nothing. */
  before: string | null;
}

const NONE: Row = { text: '', before: null, keys: 0, quick: 0, from: 0, at: -Infinity };

/** A scanner is a keyboard, and only one thing at a time has the focus. */
let row = NONE;

/** Adds a character, or several that came at once. */
export function noteTyped(text: string, at: number): void {
  const gap = at - row.at;
  const start = gap < (row.before === null ? LONG_PAUSE_MS : PAUSE_MS) ? row : { ...NONE, from: at };
  const quick = start.quick + (gap <= QUICK_MS ? 1 : 0);
  row = { ...start, text: start.text + text, keys: start.keys + 1, quick, at };
}

/** A key that is held down repeats as fast as a scanner types. */
export function noteHeldKey(): void {
  row = { ...row, quick: -Infinity, from: -Infinity };
}

/** Called after each change of a field, with its text before the change. */
export function noteField(before: string): void {
  row = { ...row, before: row.before ?? before };
}

/** Called when a field gets the focus: what another one has taken in is a row of its own. */
export function enterField(): void {
  if (row.before !== null) row = NONE;
}

/**
 * The row while it may still go on. Where a device tells of keys late and all at once, only the time of the whole row is
 * true.
 */
export function typedSoFar() {
  const { text, before, keys, from, at } = row;
  return { text, before, isScan: DIGITS.test(text) && at - from <= QUICK_MS * (keys - 1) };
}

/** Ends the row with the Enter key. Gives what a scanner has typed, or null for a person. */
export function endRow(at: number, inField = true): Scan | null {
  noteTyped('', at);
  const { text: code, before, keys, quick } = row;
  row = NONE;
  // A busy device may hold up some of the keys.
  const isScan = keys > SHORTEST_CODE && 2 * quick >= keys - 1;
  // Nobody types onto a button.
  const isStray = !inField && before === null && code.length > 1;
  return isScan || isStray ? { code, before } : null;
}

const listeners: ((code: string) => void)[] = [];

/** Hears of every code that no field wants. Of several listeners, only the latest is called, until it is removed. */
export function hearScans(hear: (code: string) => void): () => void {
  listeners.push(hear);
  return () => {
    listeners.splice(listeners.indexOf(hear), 1);
  };
}

/** False if nobody listens. */
export function passScan(code: string): boolean {
  const hear = listeners.at(-1);
  hear?.(code);
  return hear !== undefined;
}
