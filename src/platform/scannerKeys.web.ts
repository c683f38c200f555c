import { endRow, endTyping, noteField, noteHeldKey, noteTyped, passScan, type Scan } from './scans';
import { typedInto } from './typedInto';

/**
 * The latest key, until a field has changed. A busy device handles keys late and all at once, but their times are
 * right. On-screen keyboards only tell that there was a key.
 */
let pressed: { at: number; isKnown: boolean } | null = null;
let scan: Scan | null = null;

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
  if (key !== 'Enter') return;
  scan = endRow(at, inField);
  if (inField || !scan) return;
  event.preventDefault();
  event.stopPropagation();
  passScan(scan.code);
}

/** Notes each change of a field. */
export function noteChange(before: string, text: string): void {
  if (!pressed?.isKnown) noteTyped(typedInto(before, text), pressed?.at ?? performance.now());
  pressed = null;
  noteField(before);
}

/** What a scanner has typed into the field in which Enter was pressed, or null for a person. */
export function scanOfEnter(): Scan | null {
  return scan;
}
