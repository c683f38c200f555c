/** Browsers enlarge a page without its help. */
export function useDisplayScale(): string {
  return '';
}
