let known: { width: number; height: number; keyboard: number } | undefined;

/** Reading the size makes the browser lay out the whole page, so it is read only once for each change. */
export function pageSize() {
  known ??= measure();
  return known;
}

// Before all others, who ask as soon as they are told.
watchPageSize(() => {
  known = undefined;
});

/** Calls back when the page, or what is seen of it, changes its size. */
export function watchPageSize(changed: () => void): () => void {
  const view = window.visualViewport;
  window.addEventListener('resize', changed);
  view?.addEventListener('resize', changed);
  view?.addEventListener('scroll', changed);
  return () => {
    window.removeEventListener('resize', changed);
    view?.removeEventListener('resize', changed);
    view?.removeEventListener('scroll', changed);
  };
}

function measure() {
  const { innerWidth: width, innerHeight: height, visualViewport: view } = window;
  // A magnified page counts as one without a keyboard.
  const keyboard = view?.scale === 1 ? Math.max(0, Math.round(height - view.offsetTop - view.height)) : 0;
  return { width, height, keyboard };
}
