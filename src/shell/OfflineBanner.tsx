import WifiOff from 'lucide-react-native/icons/wifi-off';
import { View } from 'react-native';

import { useOffline } from '@/client/http/useOffline';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColors } from '@/kit/theme/tokens';

/** Over the content of every screen while the server can't be reached. */
export function OfflineBanner() {
  const colors = useThemeColors();
  const offline = useOffline();
  if (!offline) return null;
  return (
    <View
      collapsable={false}
      accessibilityLiveRegion="polite"
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: SPACE.sm,
        paddingHorizontal: SPACE.lg,
        paddingVertical: SPACE.sm,
        backgroundColor: colors['color-warning-soft'],
      }}
    >
      <WifiOff size={16} color={colors['color-warning']} />
      <Text size={12.5} weight="medium" color="color-warning" style={{ flex: 1 }}>
        Offline — showing the last saved data. Changes need a connection.
      </Text>
    </View>
  );
}
