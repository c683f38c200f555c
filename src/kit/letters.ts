import { PixelRatio } from 'react-native';

/** How many lines a text may take on this device that takes the usual ones elsewhere: larger letters need more. */
export function linesOf(usual: number): number {
  return Math.ceil(usual * Math.max(1, 2 * PixelRatio.getFontScale() - 1));
}

/** Whether letters are so large that an amount leaves no room for words beside it. */
export function areLettersHuge(): boolean {
  return PixelRatio.getFontScale() > 1.3;
}

/** A guess of the room that the longest word of a text needs: it isn't to be broken. */
export function wordWidth(text: string, size: number): number {
  return 0.62 * size * PixelRatio.getFontScale() * Math.max(...text.split(' ').map((word) => word.length));
}
