import Moon from 'lucide-react-native/icons/moon';
import Sun from 'lucide-react-native/icons/sun';

import { useColorScheme } from '@/kit/theme/colorScheme';
import { useThemePreference } from '@/kit/theme/themeContext';

import { HeaderButton } from './HeaderButton';

export function ThemeToggle({ size }: { size?: number }) {
  const dark = useColorScheme() === 'dark';
  const { setPreference } = useThemePreference();
  return (
    <HeaderButton
      icon={dark ? Sun : Moon}
      label={dark ? 'Switch to light theme' : 'Switch to dark theme'}
      size={size}
      onPress={() => void setPreference(dark ? 'light' : 'dark')}
    />
  );
}
