import { Text as NativeText, type TextProps as NativeTextProps } from 'react-native';

import { useInk } from './theme/ink';
import { useThemeColor, type ThemeToken } from './theme/tokens';
import { TYPEFACE } from './theme/typeface';

interface TextProps extends NativeTextProps {
  size?: number;
  weight?: keyof typeof TYPEFACE;
  color?: ThemeToken;
}

/** Draws all text of the app. */
export function Text({ size = 14, weight = 'regular', color = 'color-text', style, ...rest }: TextProps) {
  const ink = useInk(useThemeColor(color));
  return <NativeText {...rest} style={[{ color: ink, fontFamily: TYPEFACE[weight], fontSize: size }, style]} />;
}
