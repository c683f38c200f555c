const PIECE_MS = 40;

/** Maps a list of any length piece by piece, so that the page can draw and react to taps in between. */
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
