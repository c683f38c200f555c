/** Of a typed text, only what counts in a number with decimals. Without its comma, "1,5" would be fifteen. */
export function decimalDigits(text: string): string {
  return text.replace(/[^\d.,]/g, '');
}
