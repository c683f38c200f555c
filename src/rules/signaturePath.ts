/** The box in which every signature is drawn, on any screen or paper. */
export const SIG_W = 600;
export const SIG_H = 200;

const LONGEST = 30_000;

/** Whether a value is a signature as the pad draws it: strokes of "M x y" and "L x y", and nothing else. */
export function isSignaturePath(value: unknown): value is string {
  return typeof value === 'string' && value.length <= LONGEST && /^M[\d\s.ML-]*$/.test(value);
}

/** A single point would leave no ink, so it is drawn as a short line. */
export function inkOf(path: string): string {
  return path.replace(/M[^ML]+(?=M|$)/g, '$&h0.1');
}
