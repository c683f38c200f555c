/** The name by which a loaded typeface is asked for. Android takes its own where this one is missing. */
export function fontFamily(name: string): string {
  return name;
}
