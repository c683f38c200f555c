import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Tappable, type TappableProps } from '@/kit/Tappable';
import { useThemeColor } from '@/kit/theme/tokens';

interface LineProps extends PropsWithChildren<Pick<TappableProps, 'also'>> {
  first: boolean;
  /** What a press opens, for a screen reader. */
  label?: string;
  onPress?: () => void;
}

/** One line of a card's list. It is a button only where it leads somewhere. */
export function Line({ first, label, also, onPress, children }: LineProps) {
  const divider = useThemeColor('color-divider');
  const style = {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 8,
    borderTopWidth: first ? 0 : 1,
    borderTopColor: divider,
  } as const;
  if (!onPress) {
    return (
      <View accessible style={style}>
        {children}
      </View>
    );
  }
  return (
    <Tappable accessibilityLabel={label} also={also} onPress={onPress} style={style}>
      {children}
    </Tappable>
  );
}
