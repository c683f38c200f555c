/** The whole number that a text stands for, or null when it is none or lies outside. */
export function intInRange(text: string, least: number, most: number): number | null {
  const number = text.trim() === '' ? Number.NaN : Number(text);
  return Number.isInteger(number) && number >= least && number <= most ? number : null;
}
