/** Android's back button goes through the router, which asks the page by itself. */
export function holdBack(_path: string, _ask: (go: () => void) => void): () => void {
  return () => {};
}
