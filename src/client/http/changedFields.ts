/** What a form has changed in a record since it was opened. The rest isn't sent: others may have changed that. */
export function changedFields<Body extends object>(before: Body, now: Body): Partial<Body> {
  const known = new Map<string, unknown>(Object.entries(before));
  const changed = Object.entries(now).filter(
    ([field, value]) => JSON.stringify(value) !== JSON.stringify(known.get(field)),
  );
  return Object.fromEntries(changed) as Partial<Body>;
}
