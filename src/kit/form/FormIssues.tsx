import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { View } from 'react-native';

import { linesOf } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

export interface FormIssue {
  /** Unique within a form. */
  text: string;
  /** Keeps the form from being saved. Without this, it is only a warning. */
  danger?: boolean;
}

/** What the person filling in the form should check again. */
export function FormIssues({ issues }: { issues: readonly FormIssue[] }) {
  const colors = useThemeColors();
  if (issues.length === 0) return null;
  return (
    <View
      collapsable={false}
      accessibilityLiveRegion="polite"
      style={{ flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 4 }}
    >
      {issues.map(({ text, danger = false }) => {
        const ink = danger ? 'color-danger' : 'color-warning';
        return (
          <View key={text} style={{ maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 6 }}>
            <CircleAlert size={14} color={colors[ink]} />
            <Text size={12.5} weight="medium" color={ink} numberOfLines={linesOf(1)} style={{ flexShrink: 1 }}>
              {text}
            </Text>
          </View>
        );
      })}
    </View>
  );
}
