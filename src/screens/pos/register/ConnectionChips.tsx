import CloudUpload from 'lucide-react-native/icons/cloud-upload';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { View } from 'react-native';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { Pill } from '@/kit/display/Pill';
import { Tappable } from '@/kit/Tappable';

/** Whether the server can be reached, and how many sales wait for it. */
export function ConnectionChips({ onOpenUnsent }: { onOpenUnsent: () => void }) {
  const { online, pending } = useSyncStatus();
  const unsynced = `${pending} unsynced`;
  return (
    <View style={{ alignItems: 'flex-start', gap: 4 }}>
      {!online && <Pill icon={WifiOff} label="Offline" tone="warning" />}
      {pending > 0 && (
        <Tappable accessibilityLabel={unsynced} hitSlop={12} onPress={onOpenUnsent}>
          <Pill icon={CloudUpload} label={unsynced} tone="info" />
        </Tappable>
      )}
    </View>
  );
}
