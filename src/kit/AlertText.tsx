import type { ComponentProps } from 'react';

import { Text } from './Text';

/** A problem, or an end that somebody waits for. A screen reader says it at once: on Android the role alone is silent. */
export function AlertText(props: ComponentProps<typeof Text>) {
  return <Text color="color-danger" {...props} accessibilityRole="alert" accessibilityLiveRegion="assertive" />;
}
