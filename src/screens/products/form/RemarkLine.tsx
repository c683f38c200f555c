/*
 * Draws a remark under a field: with a tone it is bold and coloured through INKS, without one it
 * becomes a plain Hint.
 */
import { Hint } from '@/kit/fields/Hint';
import { Text } from '@/kit/Text';

import type { Remark } from './productChecks';

const INKS = {
  danger: 'color-danger',
  success: 'color-success',
  warning: 'color-warning',
  brand: 'color-brand-strong',
} as const;

/** Shown below a field in place of its hint. */
export function RemarkLine({ text, tone }: Remark) {
  if (tone === undefined) return <Hint>{text}</Hint>;
  return (
    <Text size={11} weight="bold" color={INKS[tone]}>
      {text}
    </Text>
  );
}
