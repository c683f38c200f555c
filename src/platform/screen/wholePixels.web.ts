/** Browsers draw letters of any size. */
export function wholePixels(size: number): number {
  return size;
}
