import { AccessibilityInfo } from 'react-native';

/** For an element that is read as one: Android leaves it out when it says what changed around it. */
export const SAID_ITSELF = { accessibilityLiveRegion: 'polite' } as const;

/** For what a screen reader doesn't find by itself. */
export function say(text: string): void {
  AccessibilityInfo.announceForAccessibility(text);
}
