import ChevronRight from 'lucide-react-native/icons/chevron-right';
import type { ReactNode } from 'react';
import { View } from 'react-native';

import { Tappable } from '@/kit/Tappable';
import { linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColor, useThemeColors } from '@/kit/theme/tokens';

import { FoldArrow } from './FoldArrow';

interface MenuRowProps {
  mark: ReactNode;
  title: string;
  sub?: string;
  /** Smaller, as in sheets. */
  compact?: boolean;
  /** A red row that doesn't lead to a page. */
  danger?: boolean;
  /** Something that can't be opened yet. */
  dimmed?: boolean;
  /** For a row that unfolds others: whether they show. */
  expanded?: boolean;
  /** Shown before the arrow. */
  end?: ReactNode;
  /** What `end` says, for a screen reader. */
  also?: string;
  /** The last row of a block has no line below it. */
  last: boolean;
  onPress: () => void;
}

/** A row in a block of places to go. */
export function MenuRow(props: MenuRowProps) {
  const {
    mark,
    title,
    sub,
    compact = false,
    danger = false,
    dimmed = false,
    expanded,
    end,
    last,
    also,
    onPress,
  } = props;
  const colors = useThemeColors();
  return (
    <Tappable
      accessibilityLabel={title}
      also={[also, sub]}
      aria-expanded={expanded}
      onPress={onPress}
      feedback={{ backgroundColor: colors['color-surface-pressed'] }}
      style={{
        minHeight: compact ? 56 : 64,
        flexDirection: 'row',
        alignItems: 'center',
        gap: 12,
        paddingHorizontal: 14,
        paddingVertical: 8,
        borderBottomWidth: last ? 0 : 1,
        borderBottomColor: colors['color-divider'],
        opacity: dimmed ? 0.6 : 1,
      }}
    >
      {mark}
      <View style={{ flex: 1 }}>
        <Text
          size={compact ? 13.5 : 14.5}
          weight="semibold"
          maxFontSizeMultiplier={1.7}
          color={danger ? 'color-danger' : 'color-text'}
          numberOfLines={linesOf(compact ? 2 : 1)}
        >
          {title}
        </Text>
        {sub !== undefined && (
          <Text size={compact ? 11.5 : 12} color="color-text-muted" numberOfLines={linesOf(2)}>
            {sub}
          </Text>
        )}
      </View>
      {end}
      {!danger && <Arrow expanded={expanded} />}
    </Tappable>
  );
}

function Arrow({ expanded }: { expanded?: boolean }) {
  const subtle = useThemeColor('color-text-subtle');
  if (expanded === undefined) return <ChevronRight size={18} color={subtle} />;
  return <FoldArrow open={expanded} size={18} color={subtle} />;
}
