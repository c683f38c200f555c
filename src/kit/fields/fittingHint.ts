/** The width of an average letter, as a share of the text size. */
const LETTER_WIDTH = 0.55;

/** What only leads on to words that are left out. */
const LOOSE_END = /(^e\.g\.|[,—]|\s(or|and|by|for|of|to|the|a))$/;

/** As many whole words of a field's hint as there is room for. A single word may be an amount, and stays whole. */
export function fittingHint(hint: string, room: number, size: number): string {
  const letters = Math.floor(room / (LETTER_WIDTH * size));
  if (hint.length <= letters || !hint.includes(' ')) return hint;
  let shown = hint
    .slice(0, letters + 1)
    .replace(/\s*\S*$/, '')
    .replace(/\s*\([^)]*$/, '');
  while (LOOSE_END.test(shown)) shown = shown.replace(LOOSE_END, '').trimEnd();
  return shown;
}
