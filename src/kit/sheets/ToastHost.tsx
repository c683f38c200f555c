import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import Info from 'lucide-react-native/icons/info';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColors, type ThemeToken } from '@/kit/theme/tokens';
import { Moving } from '@/platform/Moving';
import { dismissNotice, useNotices, type Notice, type NoticeType } from '@/platform/notices';
import { useWindowSize } from '@/platform/useWindowSize';

const LOOK: Record<NoticeType, { Icon: typeof Info; ink: ThemeToken }> = {
  success: { Icon: CircleCheck, ink: 'color-success' },
  error: { Icon: CircleAlert, ink: 'color-danger' },
  info: { Icon: Info, ink: 'color-info' },
};

const DROP = { opacity: 0, y: -16 };

/** The narrowest window whose header is not a phone's. */
const TABLET = 768;
const PHONE_HEADER = 56;

/** The one place where notices show. A phone has room for the newest alone, and needs its header free. */
export function ToastHost() {
  const notices = useNotices();
  const { top } = useSafeAreaInsets();
  const phone = useWindowSize().width < TABLET;
  return (
    <View
      pointerEvents="box-none"
      style={{
        position: 'absolute',
        top: top + SPACE.sm + (phone ? PHONE_HEADER : 0),
        left: SPACE.md,
        right: SPACE.md,
        gap: SPACE.sm,
        alignItems: 'center',
      }}
    >
      {notices.slice(phone ? -1 : 0).map((notice) => (
        <Toast key={notice.id} {...notice} />
      ))}
    </View>
  );
}

function Toast({ id, type, title, text = '' }: Notice) {
  const colors = useThemeColors();
  const { Icon, ink } = LOOK[type];
  return (
    <Moving
      from={DROP}
      ms={180}
      role={type === 'error' ? 'alert' : 'status'}
      accessibilityLiveRegion={type === 'error' ? 'assertive' : 'polite'}
      style={{ width: '100%', maxWidth: 440 }}
    >
      <Tappable
        accessibilityHint="Closes this notice"
        onPress={() => dismissNotice(id)}
        style={{
          flexDirection: 'row',
          gap: SPACE.md,
          paddingVertical: SPACE.md,
          paddingHorizontal: SPACE.lg,
          borderRadius: 14,
          borderWidth: 1,
          borderColor: colors['color-border-strong'],
          backgroundColor: colors['color-surface'],
          boxShadow: '0 6px 20px rgba(0, 0, 0, 0.18)',
        }}
      >
        <Icon size={20} color={colors[ink]} />
        <View style={{ flex: 1, gap: 2 }}>
          <Text size={13.5} weight="semibold" numberOfLines={3}>
            {title}
          </Text>
          {text !== '' && (
            <Text size={12.5} color="color-text-muted" numberOfLines={8}>
              {text}
            </Text>
          )}
        </View>
      </Tappable>
    </Moving>
  );
}
