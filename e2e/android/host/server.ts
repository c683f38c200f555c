import { documentPath, fileRemove, fileSize, later, nativeNow, print, readText } from './engine';

type Reply = readonly [status: number, text: string];

interface Asked {
  method: string;
  url: string;
  headers: string[][];
  data: object;
  timeout: number;
}

/**
 * What happens to a request: an answer, a connection that is cut before or after it, silence, or this instead of the
 * answer.
 */
export type Fate = 'answered' | 'cut' | 'lost' | 'silent' | Reply;

/** The connection to a real server. While it is open, it receives every request without a prepared reply. */
export const line = { open: false, fateOf: (_url: string): Fate => 'answered' };

let asked = 0;

/** Null when there was no answer in time, and status 0 when the connection was cut. */
export function askServer(request: Asked, done: (reply: Reply | null) => void): void {
  const fate = line.fateOf(request.url);
  const longest = request.timeout || 60_000;
  if (fate === 'silent') later(() => done(null), longest);
  else if (fate === 'cut') later(() => done([0, '']), 5);
  else if (typeof fate === 'object') later(() => done(fate), 5);
  else {
    asked += 1;
    const file = `${documentPath}/reply-${asked}`;
    print(`(asks the server) ${JSON.stringify({ ...request, file })}`);
    const take = (reply: Reply | null) => done(reply && fate === 'lost' ? [0, ''] : reply);
    // React Native doesn't know its request yet.
    later(() => waitFor(file, nativeNow() + longest, take), 5);
  }
}

function waitFor(file: string, end: number, done: (reply: Reply | null) => void): void {
  if (fileSize(file) !== null) {
    const reply = JSON.parse(readText(file)) as Reply;
    fileRemove(file);
    done(reply);
  } else if (nativeNow() > end) done(null);
  else later(() => waitFor(file, end, done), 5);
}
