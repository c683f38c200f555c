/** For a write that adds something: the backend records what comes under one key once, however often it is sent. */
export function once(key: string) {
  return { headers: { 'Idempotency-Key': key } };
}
