import { reloadAppAsync } from 'expo';

/** Starts the app from its beginning, with nothing left in memory. */
export async function restartApp(): Promise<void> {
  await reloadAppAsync();
}
