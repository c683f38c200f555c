/** Keeps only the digits of a typed text. */
export function digits(text: string): string {
  return text.replace(/\D/g, '');
}
