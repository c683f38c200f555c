/** In place of a library's own words. */
export function silentPrinter(cause: unknown): Error {
  return new Error('The printer did not answer. Is it switched on?', { cause });
}
