/** The whole number in a text, or null if it isn't one or is outside the range. */
export function intInRange(text: string, least: number, most: number): number | null {
  const number = text.trim() === '' ? Number.NaN : Number(text);
  return Number.isInteger(number) && number >= least && number <= most ? number : null;
}
