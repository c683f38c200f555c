import { View } from 'react-native';

import { useConfirm } from '@/kit/sheets/useConfirm';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { timeLabel } from '@/rules/businessTime';

interface RestoreBannerProps {
  startedAt: number;
  onStartOver: () => void;
}

/** Says that the form goes on where someone was interrupted. */
export function RestoreBanner({ startedAt, onStartOver }: RestoreBannerProps) {
  const colors = useThemeColors();
  const { confirm, confirmSheet } = useConfirm();
  const ask = () =>
    confirm({
      title: 'Start over?',
      message: 'The restored entry will be cleared. This cannot be undone.',
      confirmLabel: 'Start over',
      onConfirm: onStartOver,
    });
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: 10,
        paddingVertical: 10,
        paddingHorizontal: 12,
        borderRadius: 10,
        backgroundColor: colors['color-info-soft'],
      }}
    >
      <Text size={12.5} weight="medium" color="color-info" style={{ flex: 1 }}>
        Restored unsaved entry · started {timeLabel(startedAt)}
      </Text>
      <Tappable hitSlop={14} onPress={ask}>
        <Text size={12.5} weight="bold" color="color-info">
          Start over
        </Text>
      </Tappable>
      {confirmSheet}
    </View>
  );
}
