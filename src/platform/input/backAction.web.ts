export const hasBackButton = false;

const listeners: { act: () => void }[] = [];

// On the way down: a text field keeps its keys from whoever listens behind it.
window.addEventListener(
  'keydown',
  (event) => {
    if (event.key === 'Escape' && !event.isComposing) actBack();
  },
  { capture: true },
);

/** False if nobody listens. */
export function actBack(): boolean {
  const listener = listeners.at(-1);
  listener?.act();
  return listener !== undefined;
}

/** The Escape key and the browser's back button go to the latest listener alone, until that one is removed. */
export function onBackAction(act: () => void): () => void {
  const listener = { act };
  listeners.push(listener);
  return () => {
    listeners.splice(listeners.indexOf(listener), 1);
  };
}
