import { ActivityIndicator, PixelRatio } from 'react-native';

import { Tappable, type TappableProps } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { underWhite } from '@/kit/theme/ink';
import { useThemeColors } from '@/kit/theme/tokens';

/** What fits on a small phone. A longer label takes two lines. */
const WIDEST = 280;

interface RowButtonProps extends Omit<TappableProps, 'children' | 'style'> {
  label: string;
  height: number;
  /** Without a tone the button is outlined. */
  fill?: string;
  /** Shows a spinner in place of the label and takes no presses. */
  busy?: boolean;
}

/** One of the equal buttons at the end of a sheet or drawer. Where their labels are too long, the row wraps. */
export function RowButton({ label, height, fill, busy = false, disabled = false, ...rest }: RowButtonProps) {
  const colors = useThemeColors();
  const ink = fill === undefined ? 'color-text' : 'color-brand-contrast';
  return (
    <Tappable
      accessibilityLabel={label}
      {...rest}
      aria-busy={busy}
      disabled={disabled || busy}
      style={{
        flex: 1,
        minWidth: Math.min(WIDEST, 8.6 * PixelRatio.getFontScale() * label.length + 14),
        minHeight: height,
        alignItems: 'center',
        justifyContent: 'center',
        paddingHorizontal: 4,
        borderRadius: 10,
        borderWidth: fill === undefined ? 1 : 0,
        borderColor: colors['color-border-strong'],
        backgroundColor: fill === undefined ? colors['color-surface'] : underWhite(fill),
      }}
    >
      {busy ? (
        <ActivityIndicator size="small" color={colors[ink]} />
      ) : (
        <Text weight="bold" color={ink} numberOfLines={2} style={{ textAlign: 'center' }}>
          {label}
        </Text>
      )}
    </Tappable>
  );
}
