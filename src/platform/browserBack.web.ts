import { actBack } from './backAction.web';
import type { BrowserTravel } from './browserBack';

let answer: ((travel: BrowserTravel) => void) | undefined;

/** Which entry of the browser's history shows. Each keeps its number: not every browser tells how far somebody went. */
let place: number;
/**
 * Where the app or its router has sent the browser; every other way is a person's, by the browser's own buttons. The
 * router doesn't hear of a way that something follows.
 */
let sent: { to: number; arrived?: () => void } | undefined;

const { history } = window;
const travel = history.go.bind(history);
const push = history.pushState.bind(history);
const replace = history.replaceState.bind(history);

history.go = (steps = 0) => go(steps);
history.pushState = (state, title, address) => {
  push({ ...state, place: place + 1 }, title, address);
  place += 1;
};
history.replaceState = (state, title, address) => replace({ ...state, place }, title, address);

// A reloaded page goes on from the number that it had.
place = placeIn(history.state) ?? 0;
history.replaceState(history.state, '');

// The router counts the ways that it goes itself, and is lost when the browser has gone one: a later step back would lead
// anywhere. So it never hears of them. Browsers call the listeners of a window in the order of their coming: this one
// comes before any router.
window.addEventListener('popstate', (event) => {
  const from = place;
  place = placeIn(event.state) ?? from;
  const own = sent?.to === place ? sent : undefined;
  sent = undefined;
  if (own) {
    if (own.arrived) event.stopImmediatePropagation();
    own.arrived?.();
    return;
  }
  const steps = place - from;
  if (steps === 0) return;
  event.stopImmediatePropagation();
  const path = window.location.pathname + window.location.search;
  go(-steps, () => {
    if (steps < 0 && actBack()) return;
    if (answer) answer({ steps, path, goOn: (then) => go(steps, then) });
    else go(steps);
  });
});

function placeIn(state: unknown): number | undefined {
  return (state as { place?: number } | null)?.place;
}

function go(steps: number, arrived?: () => void): void {
  sent = { to: place + steps, arrived };
  travel(steps);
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
  window.addEventListener('beforeunload', ask);
  return () => window.removeEventListener('beforeunload', ask);
}
