import { isBarcode } from './barcode';

/** Keys that follow each other within this time belong to one row. */
export const PAUSE_MS = 400;
/** The same while no field has taken in any of them: nobody types there, so even a very slow scanner may. */
export const LONG_PAUSE_MS = 1000;
/** A scanner needs less than this for a key of a long number, and a person more. */
export const QUICK_MS = 100;
/** The same for all else: people type words faster than numbers. */
export const WORD_MS = 75;
/** The shortest code that isn't a long number. */
const SHORTEST_CODE = 6;
const LONG_NUMBER = /\d{8}/;

/** What was typed without a pause. */
interface Row {
  text: string;
  /** What the field contained before, or null if no field has taken in the row. */
  before: string | null;
  /** How many keys had a time of their own. */
  keys: number;
  /** Some keys had none: the device was busy, and heard of them together with the one before. */
  late: boolean;
  /** The latest key was one on the screen. */
  byHand: boolean;
  from: number;
  at: number;
}

export interface Scan {
  code: string;
  /** What the field contained before, or null if it has taken in nothing. */
  before: string | null;
}

const NONE: Row = { text: '', before: null, keys: 0, late: false, byHand: false, from: 0, at: -Infinity };

/** A scanner is a keyboard, and only one thing at a time has the focus. */
let row = NONE;
let screenKey = '';

/** Notes a key on the screen that changes a number. Phones don't tell of a scanner's keys. */
export function noteScreenKey(key: string): void {
  // Some keyboards tell of it only after the change.
  if (!row.byHand && row.text.endsWith(key)) row = { ...row, byHand: true };
  else screenKey = key;
}

/** Adds a character, or several that came at once. */
export function noteTyped(text: string, at: number, late = false): void {
  const gap = at - row.at;
  const start = gap < (row.before === null ? LONG_PAUSE_MS : PAUSE_MS) ? row : { ...NONE, from: at };
  const keys = start.keys + (late ? 0 : 1);
  row = {
    ...start,
    text: start.text + text,
    keys,
    late: start.late || late,
    byHand: text !== '' && text === screenKey,
    at,
  };
  screenKey = '';
}

/** A key that is held down repeats as fast as a scanner types. */
export function noteHeldKey(): void {
  row = { ...row, from: -Infinity };
}

/** Called after each change of a field, with its text before the change. */
export function noteField(before: string): void {
  row = { ...row, before: row.before ?? before };
}

/** Called when a field gets the focus or something is tapped: what was typed into a field until then is complete. */
export function endTyping(): void {
  if (row.before !== null) row = NONE;
}

/** The same for a button, which may also be pressed while a scanner types. */
export function endNumber(): void {
  if (row.byHand) endTyping();
}

/** The row while it may still go on. */
export function typedSoFar() {
  const { text, before, late } = row;
  return { text, before, late, isScan: LONG_NUMBER.test(text) && isWithin(QUICK_MS) };
}

/**
 * Where a device tells of keys late and all at once, only the time of the whole row is true. What was pasted is one key,
 * so only an Enter right behind it tells of a scanner.
 */
function isWithin(ms: number, pauseMs = 0): boolean {
  const { keys, from, at } = row;
  return keys > 1 && at - from <= ms * (keys - 1) + pauseMs;
}

/** Ends the row with the Enter key. Gives what a scanner has typed, or null for a person. */
export function endRow(at: number, inField = true, late = false): Scan | null {
  noteTyped('', at, late);
  const { text: code, before, keys, late: hadLate } = row;
  // What came at once was pasted, or filled in by the keyboard, unless the device was too busy to hear of each key.
  const length = hadLate ? code.length : keys - 1;
  const isQuick = typedSoFar().isScan || (length >= SHORTEST_CODE && isWithin(WORD_MS));
  // Nobody types onto a button.
  const isStray = !inField && before === null && code.length > 1;
  // Without their times, people's keys look like a scanner's, unless enough of them had one. The first that has waited
  // may seem to have come after a pause.
  const isSlow = keys >= SHORTEST_CODE && !isWithin(QUICK_MS, PAUSE_MS);
  const isScan = isQuick || (hadLate && !isSlow && isBarcode(code));
  row = NONE;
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

/** False if nobody listens. Some scanners press Enter twice: the second one is no code. */
export function passScan(code: string): boolean {
  const hear = listeners.at(-1);
  if (code !== '') hear?.(code);
  return hear !== undefined;
}
