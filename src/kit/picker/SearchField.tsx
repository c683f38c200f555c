import Search from 'lucide-react-native/icons/search';
import X from 'lucide-react-native/icons/x';
import type { ReactNode } from 'react';
import { View, type StyleProp, type ViewStyle } from 'react-native';

import { PlainInput, type PlainInputProps } from '@/kit/fields/PlainInput';
import { Tappable } from '@/kit/Tappable';
import { useThemeColors } from '@/kit/theme/tokens';

interface SearchFieldProps extends Omit<PlainInputProps, 'style'> {
  value: string;
  /** Empties the text, where that is more than typing. */
  onClear?: () => void;
  /** Stands at the end of the box. */
  children?: ReactNode;
  /** Added to the outer box. */
  style?: StyleProp<ViewStyle>;
}

/** Not far to the right, where another button may stand. */
const CLEAR_REACH = { top: 14, bottom: 14, left: 16, right: 8 };

export function SearchField({ value, onChangeText, onClear, style, children, ...rest }: SearchFieldProps) {
  const colors = useThemeColors();
  return (
    <View
      style={[
        {
          height: 44,
          flexDirection: 'row',
          alignItems: 'center',
          gap: 8,
          paddingHorizontal: 12,
          borderRadius: 8,
          borderWidth: 1,
          borderColor: colors['color-input-border'],
          backgroundColor: colors['color-input-bg'],
        },
        style,
      ]}
    >
      <Search size={16} color={colors['color-text-subtle']} />
      <PlainInput
        takesScans
        autoCorrect={false}
        accessibilityLabel={rest.placeholder}
        returnKeyType="search"
        {...rest}
        value={value}
        onChangeText={onChangeText}
        style={{ flex: 1, minWidth: 0, height: 42, fontSize: 14 }}
      />
      {value !== '' && onChangeText && (
        <Tappable accessibilityLabel="Clear search" hitSlop={CLEAR_REACH} onPress={onClear ?? (() => onChangeText(''))}>
          <X size={16} color={colors['color-text-subtle']} />
        </Tappable>
      )}
      {children}
    </View>
  );
}
