/** Loads the page from its beginning, with nothing left in memory. */
export async function restartApp(): Promise<void> {
  location.replace('/');
}
