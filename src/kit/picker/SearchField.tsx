import Search from 'lucide-react-native/icons/search';
import X from 'lucide-react-native/icons/x';

import { BoxedInput, type BoxedInputProps } from '@/kit/fields/BoxedInput';
import { Tappable } from '@/kit/Tappable';
import { useThemeColors } from '@/kit/theme/tokens';

interface SearchFieldProps extends BoxedInputProps {
  value: string;
  /** Called instead when emptying the field is more than typing. */
  onClear?: () => void;
}

/** Stays clear of the right edge, where another button may be. */
const CLEAR_REACH = { top: 14, bottom: 14, left: 22, right: 8 };

export function SearchField({ value, onChangeText, onClear, children, ...rest }: SearchFieldProps) {
  const colors = useThemeColors();
  return (
    <BoxedInput
      before={<Search size={16} color={colors['color-text-subtle']} />}
      scans="search"
      accessibilityLabel={rest.placeholder}
      returnKeyType="search"
      {...rest}
      value={value}
      onChangeText={onChangeText}
    >
      {value !== '' && onChangeText && (
        <Tappable accessibilityLabel="Clear search" hitSlop={CLEAR_REACH} onPress={onClear ?? (() => onChangeText(''))}>
          <X size={16} color={colors['color-text-subtle']} />
        </Tappable>
      )}
      {children}
    </BoxedInput>
  );
}
