/** What the engine offers besides the language, such as a clock and the database driver. */
interface Engine {
  print: (text: unknown) => void;
  /** Ends the run. */
  exitCode: (code: number) => void;
  nativeNow: () => number;
  setTimeout: (work: () => void, ms?: number) => number;
  hashRounds: (salt: string, secret: string, rounds: number) => string;
  readText: (path: string) => string;
  /** Null when there is no such file. */
  fileSize: (path: string) => number | null;
  fileRemove: (path: string) => void;
  fileMove: (from: string, to: string) => void;
  fileCopy: (from: string, to: string) => void;
  /** A folder of this run, where the database keeps its files. */
  documentPath: string;
  argv: string[];
}

// The app gets its own clock and tasks under the same names.
export const {
  print,
  exitCode,
  nativeNow,
  setTimeout: later,
  hashRounds,
  readText,
  fileSize,
  fileRemove,
  fileMove,
  fileCopy,
  documentPath,
  argv,
} = globalThis as unknown as Engine;

/** What the run was started with. */
interface Setup {
  /** The file with the app's script. */
  bundle: string;
  size: { width: number; height: number };
  /** React Native's switches, as a release has them. */
  flags: Record<string, unknown>;
  /** The text of app.json. */
  manifest: string;
}

export const setup = JSON.parse(argv[0] ?? '') as Setup;
