import { View } from 'react-native';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { AlertText } from '@/kit/AlertText';
import { useThemeColor } from '@/kit/theme/tokens';

/** Why sales are still waiting on this device. */
export function SyncError() {
  const error = useSyncStatus(({ lastError }) => lastError);
  const soft = useThemeColor('color-danger-soft');
  return (
    error !== null && (
      <View style={{ paddingHorizontal: 14, paddingVertical: 8, backgroundColor: soft }}>
        <AlertText size={12.5} weight="medium">
          {error}
        </AlertText>
      </View>
    )
  );
}
