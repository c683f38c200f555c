/** A step through the pages that somebody has requested with the browser's buttons. */
export interface BrowserTravel {
  /** Fewer than none lead back. */
  steps: number;
  /** Where it leads. */
  path: string;
  /** Lets the browser go. */
  goOn: (arrived: () => void) => void;
}

/** Android's back button goes through the router by itself. */
export function onBrowserTravel(_answer: (travel: BrowserTravel) => void): () => void {
  return () => {};
}

const unfinished = new Set<object>();

/** Android closes an app without asking, but an update can wait. */
export function askBeforeClosing(): () => void {
  const work = {};
  unfinished.add(work);
  return () => void unfinished.delete(work);
}

/** Whether a restart by the app itself would lose work. */
export function isWorkUnfinished(): boolean {
  return unfinished.size > 0;
}

export function catchBack(): void {}
