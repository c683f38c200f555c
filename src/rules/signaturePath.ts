const LONGEST = 30_000;

/** Whether a value is a signature as the pad draws it: strokes of "M x y" and "L x y", and nothing else. */
export function isSignaturePath(value: unknown): value is string {
  return typeof value === 'string' && value.length <= LONGEST && /^M[\d\s.ML-]*$/.test(value);
}
