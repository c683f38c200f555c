import { View } from 'react-native';

import { Button } from '@/kit/controls/Button';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColors } from '@/kit/theme/tokens';
import { useInSight } from '@/kit/useInSight';

import type { SignIn } from './useSignIn';

/** Where the account is in use on another device: what the server says of it, and the way on. */
export function ElsewherePanel({ title, signIn }: { title: string; signIn: SignIn }) {
  const colors = useThemeColors();
  const { elsewhere } = signIn;
  const panel = useInSight(elsewhere !== null);
  if (elsewhere === null) return null;
  return (
    <View
      ref={panel}
      collapsable={false}
      accessibilityLiveRegion="polite"
      style={{ gap: SPACE.sm, padding: SPACE.md, borderRadius: 10, backgroundColor: colors['color-warning-soft'] }}
    >
      <Text weight="bold" color="color-warning">
        {title}
      </Text>
      <Text size={13}>{elsewhere}</Text>
      <Button
        variant="secondary"
        label="End other sessions and continue"
        loading={signIn.signingIn}
        onPress={signIn.submitAnyway}
      />
    </View>
  );
}
