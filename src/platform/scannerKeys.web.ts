import {
  endRow,
  endTyping,
  noteField,
  noteHeldKey,
  noteTyped,
  passScan,
  QUICK_MS,
  typedSoFar,
  type Scan,
} from './scans';
import { typedInto } from './typedInto';

/**
 * The latest key, until a field has changed. A busy device handles keys late and all at once, but their times are
 * right. On-screen keyboards only tell that there was a key.
 */
let pressed: { at: number; isKnown: boolean } | null = null;
/** What the latest key has ended, if that was a scanner's Enter. */
let scan: Scan | null = null;
let scannedAt = 0;

/** A scanner is a keyboard that ends with Enter, which would press whatever button has the focus. */
export function watchScannerKeys(): void {
  document.addEventListener('keydown', readKey, true);
  // A PIN may have been typed a moment ago, and a page opened since.
  document.addEventListener('pointerdown', endTyping, true);
}

function readKey(event: KeyboardEvent): void {
  const { key, target, timeStamp: at } = event;
  const inField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
  // The space bar presses a button.
  const isKnown = key.length === 1 && !event.ctrlKey && !event.metaKey && (inField || key !== ' ');
  pressed = { at, isKnown };
  if (isKnown) noteTyped(key, at);
  if (event.repeat) noteHeldKey();
  if (key !== 'Enter') {
    scan = null;
    return;
  }
  // Some scanners press it twice. By then, the focus may be elsewhere.
  const isSecond = scan !== null && at - scannedAt < QUICK_MS;
  if (!isSecond) {
    scan = endRow(at, inField);
    scannedAt = at;
    if (inField || !scan) return;
    passScan(scan.code);
  }
  event.preventDefault();
  event.stopPropagation();
}

/** Notes each change of a field. */
export function noteChange(before: string, text: string): string {
  if (!pressed?.isKnown) noteTyped(typedInto(before, text), pressed?.at ?? performance.now());
  pressed = null;
  // Pasted or dictated text comes without a key, and the next Enter belongs to it.
  scan = null;
  noteField(before);
  return text;
}

/** The text of a field in which Enter was pressed, and what a scanner has typed of it. */
export function noteEnter(_shown: string, text: string) {
  return { text, scan, late: false };
}

/** A field got the focus. */
export function noteFocus(_field: unknown): void {
  endTyping();
}

/** What a scanner has typed into a number field so far, or null for a person. */
export function scanInNumber(value: string, _text: string, hasCode: boolean): Scan | null {
  const { text: code, before, isScan } = typedSoFar();
  return isScan || hasCode ? { code, before: before ?? value } : null;
}
