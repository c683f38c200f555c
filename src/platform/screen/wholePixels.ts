import { PixelRatio } from 'react-native';

/** Android rounds the size of letters up to whole pixels. This one is rounded down, so that the text still fits. */
export function wholePixels(size: number): number {
  const pixels = PixelRatio.get() * PixelRatio.getFontScale();
  // A little less, or it may still come out as the next one.
  return (Math.floor(size * pixels) - 0.01) / pixels;
}
