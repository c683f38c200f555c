import { actBack } from './backAction.web';
import type { BrowserTravel } from './browserBack';

let answer: ((travel: BrowserTravel) => void) | undefined;
let asked = false;
/** How far somebody has just gone by the browser's own buttons. */
let byHand = 0;
/** What follows once the browser is where it was sent. */
let arrived: (() => void) | undefined;

window.navigation?.addEventListener('navigate', ({ navigationType, userInitiated, destination }) => {
  const travels = navigationType === 'traverse' && userInitiated;
  byHand = travels ? destination.index - (window.navigation?.currentEntry?.index ?? 0) : 0;
});

// The router counts the ways that it goes itself, and is lost when the browser has gone one: a later step back would lead
// anywhere. So it never hears of them. Browsers call the listeners of a window in the order of their coming: this one
// comes before any router.
window.addEventListener('popstate', (event) => {
  if (arrived) {
    event.stopImmediatePropagation();
    const then = arrived;
    arrived = undefined;
    then();
    return;
  }
  // Not every browser tells who goes: while there is something to ask about, the app doesn't go by itself.
  const steps = window.navigation ? byHand : -Number(asked);
  const act = answer;
  if (steps === 0 || !act) return;
  event.stopImmediatePropagation();
  const path = window.location.pathname + window.location.search;
  go(-steps, () => {
    if (steps > 0 || !actBack()) act({ steps, path, goOn: (then) => go(steps, then) });
  });
});

function go(steps: number, then: () => void): void {
  arrived = then;
  window.history.go(steps);
}

/** Answers the browser's back and forward buttons in place of the router. */
export function onBrowserTravel(act: (travel: BrowserTravel) => void): () => void {
  answer = act;
  return () => {
    if (answer === act) answer = undefined;
  };
}

const ask = (event: BeforeUnloadEvent) => event.preventDefault();

/** Lets the browser ask by itself: whoever closes or reloads the page leaves the app. */
export function askBeforeClosing(): () => void {
  asked = true;
  window.addEventListener('beforeunload', ask);
  return () => {
    asked = false;
    window.removeEventListener('beforeunload', ask);
  };
}
