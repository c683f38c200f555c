import type { ReactNode } from 'react';
import { View } from 'react-native';

import type { Intro } from '@/kit/listing/IntroHostContext';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColor } from '@/kit/theme/tokens';

interface TitleRowProps {
  title: string;
  right?: ReactNode;
  intro: Intro | null;
}

/** The title of a screen on tablets. */
export function TitleRow({ title, right, intro }: TitleRowProps) {
  const canvas = useThemeColor('color-canvas');
  if (title === '' && !right && !intro) return null;
  return (
    <View
      style={{
        minHeight: 56,
        flexDirection: 'row',
        alignItems: 'center',
        gap: SPACE.md,
        paddingHorizontal: SPACE.lg,
        paddingTop: SPACE.md,
        backgroundColor: canvas,
      }}
    >
      <View style={{ flex: 1 }}>
        {title !== '' && (
          <Text size={18} weight="semibold" numberOfLines={1} accessibilityRole="header">
            {title}
          </Text>
        )}
        {intro && (
          <Text size={12.5} color="color-text-muted" numberOfLines={1}>
            {intro.desc}
          </Text>
        )}
      </View>
      {right}
      {intro?.actions}
    </View>
  );
}
