import Search from 'lucide-react-native/icons/search';

import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

interface AccountButtonProps {
  label: string;
  disabled: boolean;
  onPress: () => void;
}

/** Looks for a customer who has an account. */
export function AccountButton({ label, disabled, onPress }: AccountButtonProps) {
  const colors = useThemeColors();
  return (
    <Tappable
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={{
        minHeight: 44,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 6,
        paddingHorizontal: 12,
        borderRadius: 8,
        borderWidth: 1,
        borderColor: colors['color-brand'],
      }}
    >
      <Search size={16} color={colors['color-brand']} />
      <Text size={13} weight="bold" color="color-brand">
        Account
      </Text>
    </Tappable>
  );
}
