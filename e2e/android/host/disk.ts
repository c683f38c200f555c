import { documentPath, fileRemove, fileSize, print } from './engine';

/** Writes over a part of a file. The engine can't do it, so this asks whoever plays the phone and waits for it. */
export function writeDisk(path: string, bytes: Uint8Array, at: number): void {
  const done = `${documentPath}/written`;
  const text = btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
  print(`(writes to the disk) ${JSON.stringify({ path, at, bytes: text, done })}`);
  while (fileSize(done) === null);
  fileRemove(done);
}
