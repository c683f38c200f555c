import { Directory, File, Paths } from 'expo-file-system';

const folder = new Directory(Paths.document, 'session');
const mark = new File(folder, 'open');

/**
 * Whether somebody has signed in and not out again. On a full disk the secure store forgets nothing, but a file can still
 * be deleted.
 */
export function isSessionMarked(): boolean {
  // Sessions from before there was a mark have no folder.
  return mark.exists || !folder.exists;
}

export function markSession(): void {
  folder.create({ idempotent: true });
  if (!mark.exists) mark.create();
}

export function clearSessionMark(): void {
  if (mark.exists) mark.delete();
}
