import type { ComponentProps } from 'react';

import { Text } from './Text';

/**
 * A problem, or a result that somebody waits for. A screen reader announces it at once: on Android the role alone
 * doesn't do that.
 */
export function AlertText(props: ComponentProps<typeof Text>) {
  return <Text color="color-danger" {...props} accessibilityRole="alert" accessibilityLiveRegion="assertive" />;
}
