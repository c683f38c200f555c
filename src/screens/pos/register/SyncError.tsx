import { View } from 'react-native';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { useTerminalDamage } from '@/client/register/offlineStack';
import { AlertText } from '@/kit/AlertText';
import { useThemeColor } from '@/kit/theme/tokens';

import { DamagedRegister } from './DamagedRegister';

/** Why sales are still waiting on this device. */
export function SyncError() {
  const error = useSyncStatus(({ lastError }) => lastError);
  const { isDamaged } = useTerminalDamage();
  const soft = useThemeColor('color-danger-soft');
  if (isDamaged) return <DamagedRegister />;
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
