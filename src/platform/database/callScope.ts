/** Says whether a call comes from inside a running body. Only Node can tell; elsewhere the answer is always no. */
export interface CallScope {
  run<T>(body: () => Promise<T>): Promise<T>;
  isInside(): boolean;
}

export function callScope(): CallScope {
  return { run: (body) => body(), isInside: () => false };
}
