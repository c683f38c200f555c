let hold: ((event: PopStateEvent) => void) | undefined;

// The router hears of the back button when the page is already gone, and can't keep it. Browsers call the listeners of a
// window in the order of their coming: this one comes before any router.
window.addEventListener('popstate', (event) => hold?.(event));

/** Keeps the page when the browser's back button leaves it, and hands `ask` the way on. */
export function holdBack(ask: (go: () => void) => void): () => void {
  const here = window.location.href;
  let index = placeInHistory();
  let returning = false;

  const own = (event: PopStateEvent) => {
    const now = placeInHistory();
    if (window.location.href === here) {
      if (returning) event.stopImmediatePropagation();
      returning = false;
      index = now;
      return;
    }
    const steps = now === undefined || index === undefined ? -1 : now - index;
    if (steps > 0) return;
    event.stopImmediatePropagation();
    returning = true;
    window.history.go(-steps);
    ask(() => window.history.go(steps));
  };
  hold = own;
  return () => {
    if (hold === own) hold = undefined;
  };
}

/** Not every browser tells it. */
function placeInHistory(): number | undefined {
  return window.navigation?.currentEntry?.index;
}
