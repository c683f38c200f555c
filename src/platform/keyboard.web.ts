/** How far the on-screen keyboard reaches above the bottom edge of the page. A magnified page counts as none. */
export function keyboardInset(): number {
  const view = window.visualViewport;
  if (!view || view.scale !== 1) return 0;
  return Math.max(0, Math.round(window.innerHeight - view.offsetTop - view.height));
}

export function watchKeyboard(changed: () => void): () => void {
  const view = window.visualViewport;
  view?.addEventListener('resize', changed);
  view?.addEventListener('scroll', changed);
  return () => {
    view?.removeEventListener('resize', changed);
    view?.removeEventListener('scroll', changed);
  };
}

export function revealFocusedField(): void {
  document.activeElement?.scrollIntoView({ block: 'nearest' });
}
