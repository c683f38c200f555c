/** EAN-8, UPC-A, EAN-13 and the codes of boxes. */
const LENGTHS = new Set([8, 12, 13, 14]);

/** Whether the last digit is the one that follows from the others. Of ten typed numbers, one is right by chance. */
export function isBarcode(text: string): boolean {
  if (!LENGTHS.has(text.length) || /\D/.test(text)) return false;
  const sum = Array.from(text, (digit, place) => Number(digit) * ((text.length - place) % 2 === 0 ? 3 : 1));
  return sum.reduce((all, one) => all + one) % 10 === 0;
}
