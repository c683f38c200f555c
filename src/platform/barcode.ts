/** EAN-8, UPC-A, EAN-13 and the codes of boxes, the longest first. */
const LENGTHS = [14, 13, 12, 8];

/** Whether the last digit is the one that follows from the others. Of ten typed numbers, one is right by chance. */
export function isBarcode(text: string): boolean {
  // A box has no zero in front: that was typed.
  if (!LENGTHS.includes(text.length) || /\D|^0.{13}/.test(text)) return false;
  const sum = Array.from(text, (digit, place) => Number(digit) * ((text.length - place) % 2 === 0 ? 3 : 1));
  return sum.reduce((all, one) => all + one) % 10 === 0;
}

/** The barcode that follows what else was typed. */
export function barcodeAtEnd(text: string): string | undefined {
  return LENGTHS.map((length) => text.slice(-length)).find(isBarcode);
}
