import { documentPath, fileRemove, fileSize, print, readText } from './engine';

let asked = 0;

/** Has whoever plays the phone do what the engine can't do with its files, and waits for it. */
function ask(task: object): string {
  asked += 1;
  const answer = `${documentPath}/answer-${asked}`;
  print(`(uses the disk) ${JSON.stringify({ ...task, answer })}`);
  while (fileSize(answer) === null);
  const text = readText(answer);
  fileRemove(answer);
  return text;
}

export function readDisk(path: string): Uint8Array {
  return Uint8Array.from(ask({ path }), (sign) => sign.charCodeAt(0));
}

/** Over what is there, or as a new file. */
export function writeDisk(path: string, bytes: Uint8Array, at = 0): void {
  ask({ path, at, bytes: btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join('')) });
}
