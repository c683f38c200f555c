import { Dimensions, PixelRatio } from 'react-native';

/** How many lines a text may take here that usually takes this many: larger letters need more. */
export function linesOf(usual: number): number {
  return Math.ceil(usual * Math.max(1, 2 * PixelRatio.getFontScale() - 1));
}

/** Whether letters are so large that there is no room for words beside an amount: sooner on the narrowest phones. */
export function areLettersHuge(): boolean {
  // What is drawn stays when the phone is turned, so this must not change either.
  const { width, height } = Dimensions.get('screen');
  return PixelRatio.getFontScale() > (Math.min(width, height) < 340 ? 1.2 : 1.3);
}

/** An estimate of the room that the longest word of a text needs, so that it isn't broken. */
export function wordWidth(text: string, size: number): number {
  return 0.62 * size * PixelRatio.getFontScale() * Math.max(...text.split(' ').map((word) => word.length));
}

/** The least width for a text whose words must stay whole. Usual letters have room enough. */
export function wholeWords(text: string, size: number): number {
  return areLettersHuge() ? wordWidth(text, size) : 0;
}

/** For the texts in a row that wraps: they take all the room that the others leave, and a line of their own below `least`. */
export function filling(least: number) {
  return { flexGrow: 1, flexBasis: least, maxWidth: '100%' } as const;
}
