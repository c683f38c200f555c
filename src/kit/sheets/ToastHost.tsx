import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import Info from 'lucide-react-native/icons/info';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColors, type ThemeToken } from '@/kit/theme/tokens';
import { dismissNotice, useNotices, type Notice, type NoticeType } from '@/platform/notices';

const LOOK: Record<NoticeType, { Icon: typeof Info; ink: ThemeToken }> = {
  success: { Icon: CircleCheck, ink: 'color-success' },
  error: { Icon: CircleAlert, ink: 'color-danger' },
  info: { Icon: Info, ink: 'color-info' },
};

const DROP_IN = {
  animationName: {
    from: { opacity: 0, transform: [{ translateY: -16 }] },
    to: { opacity: 1, transform: [{ translateY: 0 }] },
  },
  animationDuration: 180,
  animationTimingFunction: 'ease-out',
} as const;

/** The one place where notices show. */
export function ToastHost() {
  const notices = useNotices();
  const { top } = useSafeAreaInsets();
  return (
    <View
      pointerEvents="box-none"
      style={{
        position: 'absolute',
        top: top + SPACE.sm,
        left: SPACE.md,
        right: SPACE.md,
        gap: SPACE.sm,
        alignItems: 'center',
      }}
    >
      {notices.map((notice) => (
        <Toast key={notice.id} {...notice} />
      ))}
    </View>
  );
}

function Toast({ id, type, title, text = '' }: Notice) {
  const colors = useThemeColors();
  const { Icon, ink } = LOOK[type];
  return (
    <Animated.View
      role={type === 'error' ? 'alert' : 'status'}
      accessibilityLiveRegion={type === 'error' ? 'assertive' : 'polite'}
      style={[{ width: '100%', maxWidth: 440 }, DROP_IN]}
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
    </Animated.View>
  );
}
