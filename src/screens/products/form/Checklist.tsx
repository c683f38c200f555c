import CircleCheck from 'lucide-react-native/icons/circle-check';
import Circle from 'lucide-react-native/icons/circle';
import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { Check } from './productChecks';

/** How much of the form has been filled in. */
export function ChecklistHead({ checks }: { checks: readonly Check[] }) {
  const colors = useThemeColors();
  const done = checks.filter((check) => check.done).length;
  const ready = done === checks.length;
  return (
    <View style={{ gap: 8 }}>
      <View style={{ flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 }}>
        <Text size={10} weight="bold" color="color-text-muted" style={{ letterSpacing: 1 }}>
          BEFORE YOU SAVE
        </Text>
        <Text size={11.5} weight="bold" color={ready ? 'color-success' : 'color-brand-strong'}>
          {ready ? 'Ready to save' : `${done} of ${checks.length} done`}
        </Text>
      </View>
      <View style={{ height: 5, borderRadius: 3, backgroundColor: colors['color-surface-muted'] }}>
        <View
          style={{
            width: `${(done / checks.length) * 100}%`,
            height: 5,
            borderRadius: 3,
            backgroundColor: colors[ready ? 'color-success' : 'color-brand'],
          }}
        />
      </View>
    </View>
  );
}

interface ChecklistProps extends PropsWithChildren {
  checks: readonly Check[];
  tried: boolean;
}

export function Checklist({ checks, tried, children }: ChecklistProps) {
  const colors = useThemeColors();
  const open = tried ? 'color-danger' : 'color-text';
  return (
    <Card style={{ gap: 10, padding: 14 }}>
      <ChecklistHead checks={checks} />
      {checks.map(({ l, done }) => (
        <View key={l} style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
          {done ? (
            <CircleCheck size={16} color={colors['color-success']} />
          ) : (
            <Circle size={16} color={colors[tried ? 'color-danger' : 'color-text-subtle']} />
          )}
          <Text
            size={12.5}
            weight={done ? 'regular' : 'bold'}
            color={done ? 'color-text-muted' : open}
            style={{ flex: 1 }}
          >
            {l}
          </Text>
        </View>
      ))}
      {children}
    </Card>
  );
}
