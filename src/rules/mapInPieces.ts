const PIECE_MS = 40;

/** Works through a list of any length. Between its pieces the page draws, and answers who taps. */
export async function mapInPieces<Item, Result>(
  items: readonly Item[],
  work: (item: Item) => Result,
): Promise<Result[]> {
  const results: Result[] = [];
  let began = Date.now();
  for (const item of items) {
    results.push(work(item));
    if (Date.now() - began < PIECE_MS) continue;
    await new Promise<void>((goOn) => {
      setTimeout(goOn);
    });
    began = Date.now();
  }
  return results;
}
