const listeners: { act: () => void }[] = [];

window.addEventListener('keydown', (event) => {
  if (event.key === 'Escape' && !event.isComposing && !event.defaultPrevented) listeners.at(-1)?.act();
});

/** The Escape key goes to the latest listener alone, until that one is removed. */
export function onBackAction(act: () => void): () => void {
  const listener = { act };
  listeners.push(listener);
  return () => {
    listeners.splice(listeners.indexOf(listener), 1);
  };
}
