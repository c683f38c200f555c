/** A page out of sight draws nothing. */
const LONGEST_MS = 50;

/** Ends once what has just changed is on the screen: long work would keep it from there. */
export function whenDrawn(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve));
    setTimeout(resolve, LONGEST_MS);
  });
}
