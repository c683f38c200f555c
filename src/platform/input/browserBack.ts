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

export function askBeforeClosing(): () => void {
  return () => {};
}

export function catchBack(): void {}
