import { barcodeAtEnd, isBarcode } from './barcode';
import {
  endRow,
  endTyping,
  LONG_PAUSE_MS,
  noteField,
  noteTyped,
  PAUSE_MS,
  typedSoFar,
  WORD_MS,
  type Scan,
} from './scans';
import { typedInto } from './typedInto';

const SHORT_BARCODE = 8;
/** No number has any, and the keyboard for numbers neither. */
const LETTER = /[a-z]/i;
const SMALL_LETTER = /[a-z]/;
/** A key that comes so soon after the phone got free has waited for that. */
const WAITED_MS = 30;
/** A phone that isn't busy has selected by then what was tapped, and nobody has typed yet. */
const SELECTING_MS = 50;
const LONG_NUMBER = /\d{8}/;

/** The clock of the keys. Android doesn't tell their times, and a busy phone hears of many at once. */
let at = 0;
let heardAt = 0;
/** What waits while the phone is busy waits in order: one timer was due since the latest key, or one a pause later. */
let free = true;
let freeAt = 0;
let paused = true;
let timers: ReturnType<typeof setTimeout>[] = [];

let focused: unknown;
/** What the field with the focus may still contain: its text at the latest key, and the one it was to show then. */
let standing: string[] = [];
/** The same for fields that were left since: somebody may be back before the phone has had time to change them. */
const leftStanding = new Map<unknown, string[]>();
/** An Enter was answered. Android ignores the new text or selection of a field if more has been typed meanwhile. */
let answered = false;
let selected = false;
/**
 * Somebody has tapped a field to replace its text, which is one of these. Until Android has selected that, what is typed
 * stands within it, between `from` and the caret. The length is that of both together.
 */
let tapped: { field: unknown; texts: string[]; from: number; length: number } | null = null;
/** Who has pressed Enter, until something else is typed. */
let entered: 'scanner' | 'person' | null = null;

/** Android tells an app what a field contains, and not the keys that were pressed. */
export function watchScannerKeys(): void {}

/** Moves the clock to a key that is heard now. True if it may have waited: then nobody knows its time. */
function hearKey(pauseMs = PAUSE_MS): boolean {
  const now = Date.now();
  const late = !free || (now - heardAt > WORD_MS && now - freeAt < WAITED_MS);
  if (paused) at += LONG_PAUSE_MS;
  else if (!late) at += Math.min(now - heardAt, PAUSE_MS - 1);
  heardAt = now;
  free = false;
  paused = false;
  for (const timer of timers) clearTimeout(timer);
  timers = [setTimeout(beFree), setTimeout(endPause, pauseMs)];
  return late;
}

function beFree(): void {
  free = true;
  freeAt = Date.now();
  timers.push(setTimeout(trustFields, PAUSE_MS));
}

function endPause(): void {
  paused = true;
  entered = null;
}

/** Whatever was answered has reached the field by now. */
function trustFields(): void {
  leftStanding.clear();
  beginField();
}

function beginField(): void {
  standing = [];
  answered = false;
  selected = false;
  // A busy phone may only be about to tell what was typed after the tap.
  if (tapped?.from !== Infinity) tapped = null;
}

/** Notes each change of a field that shows this. Gives its text, without what was answered but is still there. */
export function noteChange(shown: string, heard: string, inField = true, caret = heard.length): string {
  const hadTime = free;
  const late = hearKey(inField ? PAUSE_MS : LONG_PAUSE_MS);
  const text = withoutTapped(heard, caret, hadTime);
  const old = standing.find((one) => one !== '' && text.length > one.length && text.startsWith(one));
  const kept = selected ? '' : shown;
  const isBehind = answered && old !== undefined && !kept.startsWith(old);
  const own = isBehind ? kept + text.slice(old.length) : text;
  const typed = old === undefined ? typedNow(shown, text, caret === heard.length) : text.slice(old.length);
  // Scanners delete nothing. Whoever corrects an amount may type as many digits as a code has.
  if (typed === '') endTyping();
  else noteTyped(typed, at, late);
  if (inField) noteField(shown);
  standing = [heard, text, own];
  answered = isBehind || text !== heard;
  selected = false;
  entered = null;
  return own;
}

/** What somebody may have typed, though a button has changed the number since: the old one still stands in the field. */
function typedNow(shown: string, text: string, isAtEnd: boolean): string {
  // A 3 has become 4, and the next key makes it 34: nothing was inserted before the 4.
  if (isAtEnd && text.length > shown.length && !text.startsWith(shown)) return text;
  // A 9 has become 10, and the next key makes it no longer than that. Whoever corrects a digit has left the first one, or
  // the caret stands before the rest.
  const isOlder = isAtEnd && /^\d/.test(text) && text[0] !== shown[0];
  return typedInto(shown, text) || (isOlder ? text.slice(-1) : '');
}

function withoutTapped(text: string, caret: number, hadTime: boolean): string {
  if (!tapped) return text;
  const isLonger = text.length > tapped.length;
  const from = Math.min(tapped.from, isLonger ? caret - 1 : caret);
  // Once the old text is gone, the next key makes it no longer than it was. Until then, that has deleted something.
  const isWithin = (isLonger || !hadTime) && tapped.texts.includes(text.slice(0, from) + text.slice(caret));
  tapped = isWithin ? { ...tapped, from, length: text.length } : null;
  return isWithin ? text.slice(from, caret) : text;
}

/**
 * The text of a field in which Enter was pressed, and what a scanner has typed of it. If that came late, a person may
 * have typed it. Null if the Enter only repeats.
 */
export function noteEnter(
  shown: string,
  text: string,
  takesLetters = true,
  searches = false,
): { text: string; scan: Scan | null; late: boolean } | null {
  const late = hearKey();
  // Scanners may send two, and Android tells of a number pad's twice.
  if (entered !== null) return null;
  const typed = typedSoFar();
  const isCode = !takesLetters && typed.late && LETTER.test(typed.text);
  // The shop's own codes may end like a barcode, too, but have no small letters.
  const hasWords = takesLetters && typed.late && SMALL_LETTER.test(typed.text);
  const isBehindWord = searches && hasWords && (barcodeAtEnd(typed.text) ?? '').length > SHORT_BARCODE;
  const scan = endRow(at, true, late) ?? (isCode || isBehindWord ? { code: typed.text, before: typed.before } : null);
  const own = answered ? shown : text;
  standing = [text, own];
  answered = true;
  entered = scan ? 'scanner' : 'person';
  const whole = scan && wholeScan(scan);
  return { text: own, scan: whole && hasWords ? withoutTyped(whole, own) : whole, late: typed.late || late };
}

/** The same where nothing else has the focus. */
export function noteStrayEnter(shown: string, text: string): Scan | null {
  const late = hearKey();
  const scan = endRow(at, false, late);
  standing = [text, shown];
  answered = true;
  return scan;
}

/** A field got the focus, and may have had it before. */
export function noteFocus(field: unknown): void {
  endTyping();
  if (field !== focused) {
    leftStanding.set(focused, standing);
    beginField();
  }
  // With the focus, Android has selected the text by itself.
  if (tapped?.field !== field) tapped = null;
  focused = field;
  // The scanner's second Enter may arrive there.
  if (entered === 'person') entered = null;
}

/** The whole text of the field was selected. */
export function noteSelected(): void {
  selected = true;
  tapped = null;
}

/** The same after a tap that has only set the caret in one of these texts: Android selects it a moment later. */
export function noteTapped(texts: readonly string[], field: unknown): void {
  endTyping();
  const tap = { field, texts: [...texts, ...standing, ...(leftStanding.get(field) ?? [])], from: Infinity, length: 0 };
  standing = [];
  tapped = tap;
  setTimeout(() => {
    if (tapped === tap) tapped = null;
  }, SELECTING_MS);
}

/** What a scanner has typed into a number field so far, or null for a person. */
export function scanInNumber(value: string, text: string, hasCode: boolean): Scan | null {
  const { text: typed, before, late, isScan } = typedSoFar();
  const scan = wholeScan({ code: typed, before: before ?? value });
  if (!isScan && !hasCode && !LETTER.test(typed) && !(late && LONG_NUMBER.test(scan.code))) return null;
  return withoutTyped(scan, text, late);
}

/** Whoever has typed something right before may have made a pause that a busy phone doesn't know of. */
function withoutTyped(scan: Scan, text: string, takesShort = false): Scan {
  const code = isBarcode(scan.code) ? undefined : barcodeAtEnd(scan.code);
  // Of a shop's own number, the end may look like a short code.
  const isBoth = code !== undefined && (takesShort || code.length > SHORT_BARCODE);
  return isBoth ? { code, before: text.replace(code, '') } : scan;
}

/** A first digit that replaces the same one changes nothing, and Android doesn't tell of it. */
function wholeScan({ code, before }: Scan): Scan {
  const whole = `${before}${code}`;
  return { code: before?.length === 1 && !isBarcode(code) && isBarcode(whole) ? whole : code, before };
}
