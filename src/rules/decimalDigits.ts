/** Of a typed text, only what counts in a number with decimals. */
export function decimalDigits(text: string): string {
  return text.replace(/[^\d.]/g, '');
}
