import { File, Paths } from 'expo-file-system';

import { restartApp } from './restartApp';

/** Whatever crashes again so soon would go on doing so. */
const TOO_SOON_MS = 10_000;

/**
 * Starts the app anew after an error that nobody has caught: an empty screen would stay otherwise. If that doesn't help,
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
    // The first one may cause others until the app is gone.
    if (hasCrashed) return;
    hasCrashed = true;
    report(error, false);
    void startAnew(() => report(error, true));
  });
}

async function startAnew(end: () => void): Promise<void> {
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
