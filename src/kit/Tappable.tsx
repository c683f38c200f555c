import { Pressable, type PressableProps, type StyleProp, type ViewStyle } from 'react-native';

const PRESSED = {
  opacity: { opacity: 0.8 },
  scale: { opacity: 0.9, transform: [{ scale: 0.97 }] },
  both: { opacity: 0.8, transform: [{ scale: 0.96 }] },
  none: null,
} as const;

interface TappableProps extends Omit<PressableProps, 'style'> {
  /** What a pressed area looks like while the finger is down. */
  feedback?: keyof typeof PRESSED;
  style?: StyleProp<ViewStyle>;
}

/** The base of everything that can be pressed. */
export function Tappable({ feedback = 'opacity', disabled, style, ...rest }: TappableProps) {
  return (
    <Pressable
      accessibilityRole="button"
      {...rest}
      disabled={disabled}
      style={({ pressed }) => [style, pressed && PRESSED[feedback], disabled && { opacity: 0.4 }]}
    />
  );
}
