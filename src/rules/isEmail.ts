/** Whether a text could be an e-mail address. Blanks at its ends don't count. */
export function isEmail(text: string): boolean {
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text.trim());
}
