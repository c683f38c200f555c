/** Of a typed text, only what counts in a whole number. */
export function digits(text: string): string {
  return text.replace(/\D/g, '');
}
