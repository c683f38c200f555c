const queues = new Map<string, Promise<unknown>>();

/** Runs one body at a time under each name, in the order of the calls. */
export async function exclusively<T>(name: string, body: () => Promise<T>): Promise<T> {
  const outcome = (queues.get(name) ?? Promise.resolve()).then(body);
  queues.set(
    name,
    outcome.catch(() => {}),
  );
  return outcome;
}
