/** Loads the page from its beginning, with nothing left in memory. */
export async function restartApp(): Promise<void> {
  // What is in memory doesn't fit the stored data any more, so nobody is asked about it.
  window.addEventListener('beforeunload', (event) => event.stopImmediatePropagation(), { capture: true });
  location.replace('/');
}
