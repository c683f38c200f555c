import { View, type ViewProps } from 'react-native';

import { useThemeColors } from './theme/tokens';

/** The plain surface that groups content on a page. */
export function Card({ style, ...rest }: ViewProps) {
  const colors = useThemeColors();
  return (
    <View
      {...rest}
      style={[
        {
          borderRadius: 14,
          borderWidth: 1,
          borderColor: colors['color-border'],
          backgroundColor: colors['color-surface'],
        },
        style,
      ]}
    />
  );
}
