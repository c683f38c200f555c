/** Runs one body at a time under each name, whichever tab it is called in. */
export async function exclusively<T>(name: string, body: () => Promise<T>): Promise<T> {
  // Only insecure pages lack it, and those can't keep a database.
  return 'locks' in navigator ? navigator.locks.request(name, body) : body();
}
