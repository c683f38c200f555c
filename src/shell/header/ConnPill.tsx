import { View } from 'react-native';

import { useSyncStatus } from '@/client/http/useSyncStatus';
import { areLettersHuge } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { TONE_TOKENS } from '@/kit/theme/tones';
import { isLocalBackend } from '@/rules/activeMode';

/** Whether the server can be reached. Hidden on a device of its own. */
export function ConnPill({ large = false }: { large?: boolean }) {
  const colors = useThemeColors();
  const online = useSyncStatus((status) => status.online);
  if (isLocalBackend()) return null;
  const { fg, bg } = TONE_TOKENS[online ? 'success' : 'danger'];
  const label = online ? 'Online' : 'Offline';
  // With large letters the title of a page needs the room, and a lost connection has a notice below anyway.
  const dotOnly = !large && areLettersHuge();
  return (
    <View
      collapsable={false}
      accessibilityLiveRegion="polite"
      {...(dotOnly && { role: 'img', 'aria-label': label })}
      style={{
        minHeight: large ? 26 : 24,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 6,
        paddingHorizontal: large ? 10 : 8,
        borderRadius: 999,
        backgroundColor: colors[bg],
      }}
    >
      <View style={{ width: 6, height: 6, borderRadius: 3, backgroundColor: colors[fg] }} />
      {!dotOnly && (
        <Text size={large ? 12 : 11} weight="semibold" color={fg} numberOfLines={1}>
          {label}
        </Text>
      )}
    </View>
  );
}
