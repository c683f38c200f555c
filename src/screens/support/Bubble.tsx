import { Image, View } from 'react-native';

import type { SupportMessage } from '@/client/support/supportChat';
import { PRIMARY_FILL } from '@/kit/controls/Button';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { timeLabel } from './timeLabel';

interface BubbleProps {
  message: SupportMessage;
  onOpenPicture: (address: string) => void;
}

export function Bubble({ message, onOpenPicture }: BubbleProps) {
  const colors = useThemeColors();
  const { fromStaff, senderName, body, imageUrl, createdAt } = message;
  const time = timeLabel(createdAt);
  return (
    <View style={{ maxWidth: '82%', gap: 3, paddingBottom: 12, alignSelf: fromStaff ? 'flex-start' : 'flex-end' }}>
      {fromStaff && (
        <Text size={11.5} weight="semibold" color="color-text-muted">
          {senderName || 'Quorvel Support'}
        </Text>
      )}
      <View
        style={{
          gap: 8,
          padding: 10,
          borderRadius: 14,
          borderWidth: 1,
          borderColor: fromStaff ? colors['color-border-strong'] : PRIMARY_FILL,
          backgroundColor: fromStaff ? colors['color-surface'] : PRIMARY_FILL,
        }}
      >
        {imageUrl !== null && (
          <Tappable accessibilityLabel="Open image" onPress={() => onOpenPicture(imageUrl)}>
            <Image
              source={{ uri: imageUrl }}
              resizeMode="cover"
              style={{ width: 220, height: 180, borderRadius: 8, backgroundColor: colors['color-surface-muted'] }}
            />
          </Tappable>
        )}
        {body !== null && body !== '' && (
          <Text selectable color={fromStaff ? 'color-text' : 'color-brand-contrast'}>
            {body}
          </Text>
        )}
      </View>
      {time !== '' && (
        <Text size={11} color="color-text-muted" style={{ alignSelf: fromStaff ? 'flex-start' : 'flex-end' }}>
          {time}
        </Text>
      )}
    </View>
  );
}
