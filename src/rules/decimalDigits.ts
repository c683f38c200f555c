/** Keeps only the characters of a decimal number. Dropping the comma of "1,5" would make it fifteen. */
export function decimalDigits(text: string): string {
  return text.replace(/[^\d.,]/g, '');
}
