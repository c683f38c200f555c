import { useRoutePath } from 'expo-router';
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { useGoBack } from '@/shell/back/useGoBack';
import { groupById, groupOfPath, hrefOfGroup } from '@/shell/menu/navigation';

import { PhoneHeader } from './PhoneHeader';

interface PageHeaderProps extends PropsWithChildren {
  title: string;
  /** The page's path, where the router can't tell it. */
  path?: string;
}

/** The way back and the name of the page. */
export function PageHeader({ title, path, children }: PageHeaderProps) {
  const ink = useThemeColor('color-text');
  const ownPath = useRoutePath()?.split('?')[0] ?? '';
  const group = groupOfPath(path ?? ownPath);
  const label = groupById(group)?.label;
  const goBack = useGoBack(hrefOfGroup(group));
  return (
    <PhoneHeader>
      <Tappable
        accessibilityLabel="Back"
        hitSlop={8}
        onPress={goBack}
        style={{ width: 40, height: 40, marginLeft: -8, alignItems: 'center', justifyContent: 'center' }}
      >
        <ChevronLeft size={24} color={ink} />
      </Tappable>
      <View style={{ flex: 1 }}>
        {label !== undefined && (
          <Text
            size={10.5}
            weight="semibold"
            color="color-text-muted"
            numberOfLines={1}
            style={{ letterSpacing: 0.6, textTransform: 'uppercase' }}
          >
            {label}
          </Text>
        )}
        {title !== '' && (
          <Text
            size={16}
            weight="bold"
            numberOfLines={linesOf(1)}
            maxFontSizeMultiplier={1.5}
            accessibilityRole="header"
          >
            {title}
          </Text>
        )}
      </View>
      {children}
    </PhoneHeader>
  );
}
