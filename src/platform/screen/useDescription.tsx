import type { AccessibilityProps } from 'react-native';
import type { ReactNode } from 'react';

interface Description {
  props: AccessibilityProps;
  /** Goes among the children. */
  element: ReactNode;
}

/**
 * Lets a screen reader say a text after the label of something pressable. Android goes on saying it once there is none
 * any more, unless that is an empty text.
 */
export function useDescription(text?: string): Description {
  return { props: text === undefined ? {} : { accessibilityValue: { text } }, element: null };
}
