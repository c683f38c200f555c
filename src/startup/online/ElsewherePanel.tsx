import { useContext, useEffect, useRef } from 'react';
import { View } from 'react-native';

import { Button } from '@/kit/controls/Button';
import { InSightContext } from '@/kit/InSightContext';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColors } from '@/kit/theme/tokens';

import type { SignIn } from './useSignIn';

/** Where the account is in use on another device: what the server says of it, and the way on. */
export function ElsewherePanel({ title, signIn }: { title: string; signIn: SignIn }) {
  const colors = useThemeColors();
  const panel = useRef<View>(null);
  const bringInSight = useContext(InSightContext);
  const { elsewhere } = signIn;
  useEffect(() => {
    if (elsewhere !== null && panel.current) bringInSight(panel.current);
  }, [elsewhere, bringInSight]);
  if (elsewhere === null) return null;
  return (
    <View
      ref={panel}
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
