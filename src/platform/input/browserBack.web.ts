import { actBack } from './backAction.web';
import type { BrowserTravel } from './browserBack';

let answer: ((travel: BrowserTravel) => void) | undefined;

/**
 * The number of the current history entry. Not every browser says how many steps somebody went, so this counts them.
 */
let place: number;
/**
 * The step that the app or its router has just requested, and what follows it. All others come from the browser's own
 * buttons. The router isn't told about a step that something follows.
 */
let sent: { to: number; next: (() => void)[] } | undefined;

const { history } = window;
const travel = history.go.bind(history);
const push = history.pushState.bind(history);
const replace = history.replaceState.bind(history);

history.go = (steps = 0) => {
  // The router misses steps back on the lock screen. Later it would go further back than to the app's first page.
  const possible = Math.max(steps, -place);
  if (possible !== 0) go(possible);
};
history.pushState = (state, title, address) => {
  push({ ...state, place: place + 1 }, title, address);
  place += 1;
};
history.replaceState = (state, title, address) => {
  const act = () => replace({ ...state, place }, title, address);
  // The router waits 100 ms for a step and then goes on. On a slow device it would replace the page that it is leaving.
  if (sent) sent.next.push(act);
  else act();
};

// After a reload, the page still has its number.
place = placeIn(history.state) ?? 0;
history.replaceState(history.state, '');

// The router only counts its own steps. If it heard of the browser's, a later step back could lead anywhere. Browsers
// call the listeners of a window in the order in which they were added, so this one has to be added before the
// router's.
window.addEventListener('popstate', (event) => {
  const from = place;
  place = placeIn(event.state) ?? from;
  const own = sent?.to === place ? sent : undefined;
  sent = undefined;
  if (own) {
    if (own.next.length > 0) event.stopImmediatePropagation();
    for (const act of own.next) act();
    return;
  }
  const steps = place - from;
  if (steps === 0) return;
  event.stopImmediatePropagation();
  const path = window.location.pathname + window.location.search;
  const leaves = (event.state as { isWayOut?: true }).isWayOut;
  go(-steps, () => {
    if (steps < 0 && actBack()) return;
    if (leaves) leaveApp(steps);
    else if (answer) answer({ steps, path, goOn: (then) => go(steps, then) });
    else go(steps);
  });
});

function placeIn(state: unknown): number | undefined {
  return (state as { place?: number } | null)?.place;
}

function leaveApp(steps: number): void {
  const { state } = history;
  const { href } = window.location;
  go(steps, () => {
    // If the browser asks and somebody stays, or if there is nowhere to go, this is the app's first page again.
    replace({ ...state, place }, '', href);
    travel(-1);
  });
}

function go(steps: number, ...next: (() => void)[]): void {
  sent = { to: place + steps, next };
  travel(steps);
}

/** Answers the browser's back and forward buttons in place of the router. */
export function onBrowserTravel(act: (travel: BrowserTravel) => void): () => void {
  answer = act;
  return () => {
    if (answer === act) answer = undefined;
  };
}

const refuse = (event: Event) => event.preventDefault();

/** Makes the browser ask before the page is closed or reloaded. */
export function askBeforeClosing(): () => void {
  // Of the same function, a window would keep only one.
  const ask = { handleEvent: refuse };
  window.addEventListener('beforeunload', ask);
  return () => window.removeEventListener('beforeunload', ask);
}

/**
 * Lets the back button close what covers the app's first page. Behind that page the browser would leave the app without
 * telling it, so the page gets a second entry in the history, with a way out behind it.
 */
export function catchBack(): void {
  if (place !== 0) return;
  const { state } = history;
  replace({ ...state, place, isWayOut: true }, '');
  history.pushState(state, '');
}
