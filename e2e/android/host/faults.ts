import { exitCode, print } from './engine';

interface ReportedException {
  isFatal: boolean;
  message: string;
  stack: { methodName: string; file: string; lineNumber: number; column: number }[];
}

interface ErrorUtils {
  reportFatalError: (error: unknown) => void;
}

const told = new Set<string>();

/** What was pressed and typed before a fault, for the person who reads about it. */
export const trail: string[] = [];

/** Errors that the app has handled, for example with a notice. */
const dealtWith: unknown[] = [];

/** What a day breaks on purpose: the words of its error, and how the app has told of it. */
export const meant = { words: '', kinds: [] as string[] };

export function faultCount(): number {
  return told.size;
}

/** The error that ended a day, and what may have led to it. */
export function tellEnd(end: unknown): void {
  tellFault('lost', stackOf(end));
  const earlier = dealtWith.filter((error) => error !== end && !isMistake(error));
  for (const error of earlier.slice(-3)) print(`   the app has dealt with ${String(stackOf(error))}`);
}

/** Each error once. A crash ends the app, as it does in a release. */
export function tellFault(kind: string, text: unknown): void {
  const fault = `!! ${kind}: ${String(text)}`;
  if (meant.words !== '' && fault.includes(meant.words)) {
    meant.kinds.push(kind);
    return;
  }
  if (told.has(fault)) return;
  told.add(fault);
  print(fault);
  print(`   after ${trail.slice(-6).join(' > ')}`);
  if (kind === 'crash') exitCode(1);
}

/** Runs work of the app, and treats its errors as the phone does. */
export function guarded<Given extends unknown[], Result>(
  work: (...given: Given) => Result,
  ...given: Given
): Result | undefined {
  try {
    return work(...given);
  } catch (error) {
    const { ErrorUtils: reporter } = globalThis as { ErrorUtils?: ErrorUtils };
    if (reporter) reporter.reportFatalError(error);
    else tellFault('crash', stackOf(error));
    return undefined;
  }
}

export function reportException({ isFatal, message, stack }: ReportedException): void {
  const places = stack.slice(0, 15).map((at) => {
    return `\n    at ${at.methodName} (${at.file}:${at.lineNumber}:${at.column + 1})`;
  });
  tellFault(isFatal ? 'crash' : 'error', `${message.split('\n').slice(0, 12).join('\n')}${places.join('')}`);
}

export function stackOf(error: unknown): unknown {
  return error instanceof Error ? error.stack : error;
}

function noteDealtWith(error: unknown): void {
  if (dealtWith.includes(error)) return;
  dealtWith.push(error);
  if (isMistake(error)) tellFault('mistake', stackOf(error));
}

/** Errors in the code itself count, even if something catches them. */
function isMistake(error: unknown): boolean {
  return error instanceof TypeError || error instanceof ReferenceError;
}

Object.assign(globalThis, {
  nativeLoggingHook(text: string, level: number) {
    if (level === 2) print(`[warning] ${text}`);
  },
});

const { HermesInternal } = globalThis as unknown as {
  HermesInternal: {
    enablePromiseRejectionTracker: (options: {
      allRejections: boolean;
      onUnhandled: (id: number, error: unknown) => void;
    }) => void;
  };
};
HermesInternal.enablePromiseRejectionTracker({
  allRejections: true,
  onUnhandled: (_id, error) => tellFault('nobody handles', stackOf(error)),
});

// Everything that the app awaits or catches passes through here.
// oxlint-disable-next-line typescript/unbound-method -- bound by `call` below
const { then } = Promise.prototype;
// oxlint-disable-next-line unicorn/no-thenable -- a promise is one
Reflect.defineProperty(Promise.prototype, 'then', {
  value(this: Promise<unknown>, done?: (value: unknown) => unknown, failed?: (error: unknown) => unknown) {
    const noting = (error: unknown) => {
      noteDealtWith(error);
      return failed?.(error);
    };
    return then.call(this, done, failed && noting);
  },
});
