let hold: ((event: PopStateEvent) => void) | undefined;
/** How far the browser has just gone. Not every one tells it: then it was the back button. */
let steps = -1;

// The router hears of the back button when the page is already gone, and can't keep it. Browsers call the listeners of a
// window in the order of their coming: this one comes before any router.
window.addEventListener('popstate', (event) => hold?.(event));
window.navigation?.addEventListener('navigate', ({ navigationType, destination }) => {
  if (navigationType === 'traverse') steps = destination.index - (window.navigation?.currentEntry?.index ?? 0);
});

/** Lets the browser ask by itself: whoever closes or reloads the page leaves the app. */
const askInBrowser = (event: BeforeUnloadEvent) => event.preventDefault();

/** Keeps the page at this path when the browser's back button leaves it, and hands `ask` the way on. */
export function holdBack(path: string, ask: (go: () => void) => void): () => void {
  let returning = false;
  const own = (event: PopStateEvent) => {
    if (window.location.pathname + window.location.search === path) {
      if (returning) event.stopImmediatePropagation();
      returning = false;
      return;
    }
    const gone = steps;
    if (gone >= 0) return;
    event.stopImmediatePropagation();
    returning = true;
    window.history.go(-gone);
    ask(() => window.history.go(gone));
  };
  hold = own;
  window.addEventListener('beforeunload', askInBrowser);
  return () => {
    window.removeEventListener('beforeunload', askInBrowser);
    if (hold === own) hold = undefined;
  };
}
