/** The typeface with the browser's own behind it, for when it is missing. */
export function fontFamily(name: string): string {
  return `${name}, System`;
}
