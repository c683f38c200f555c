import { File, Paths } from 'expo-file-system';

import { restartApp } from './restartApp';

/** An app that crashes again within this time would probably keep crashing. */
const TOO_SOON_MS = 10_000;

/**
 * Restarts the app after an uncaught error, which would otherwise leave an empty screen. If it crashes again at once,
 * the app ends.
 */
export function restartAfterCrash(): void {
  const report = ErrorUtils.getGlobalHandler();
  let hasCrashed = false;
  ErrorUtils.setGlobalHandler((error: unknown, isFatal) => {
    if (__DEV__ || !isFatal) {
      report(error, isFatal);
      return;
    }
    // The first error may cause more of them before the app has restarted.
    if (hasCrashed) return;
    hasCrashed = true;
    report(error, false);
    void restartOrEnd(() => report(error, true));
  });
}

async function restartOrEnd(end: () => void): Promise<void> {
  try {
    if (await hasJustCrashed()) end();
    else await restartApp();
  } catch {
    end();
  }
}

async function hasJustCrashed(): Promise<boolean> {
  const note = new File(Paths.cache, 'last-crash');
  const last = note.exists ? Number(await note.text()) : 0;
  note.write(String(Date.now()));
  return Math.abs(Date.now() - last) < TOO_SOON_MS;
}
