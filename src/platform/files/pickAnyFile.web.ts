import type { PickedFile } from './documentFiles';
import { pickFile } from './pickFile';

/** Lets the user choose any file. A browser reads it where it lies. Null when they choose none. */
export function pickAnyFile(): Promise<PickedFile | null> {
  return pickFile(['*/*']);
}
