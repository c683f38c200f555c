import { endRow, noteField, noteTyped, type Scan } from './scans';
import { typedInto } from './typedInto';

let latest = '';

/** Android tells an app what a field contains, and not the keys that were pressed. */
export function watchScannerKeys(): void {}

/** Notes each change of a field. */
export function noteChange(before: string, text: string): void {
  // Several changes may arrive before the field is drawn again.
  const known = latest !== '' && text.startsWith(latest) ? latest : before;
  latest = text;
  noteTyped(typedInto(known, text), Date.now());
  noteField(before);
}

/** What a scanner has typed into the field in which Enter was pressed, or null for a person. */
export function scanOfEnter(): Scan | null {
  return endRow(Date.now());
}
