/** For a form that adds something: the backend records what comes under one key once, however often it is sent. */
export function underKey(key: string) {
  return { headers: { 'Idempotency-Key': key } };
}
