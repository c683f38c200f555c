/*
 * Shows which checks a product form has met, as a progress bar and a list of rows. ChecklistHead
 * turns the checks into a count and a bar and can stand alone; Checklist puts it in a tinted band
 * above one row per check. Neither holds state of its own, so both follow whatever checks are
 * passed in. Children go below the last row, inside the same padding.
 */
import CheckMark from 'lucide-react-native/icons/check';
import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Card } from '@/kit/Card';
import { HEAD_BAND, useSubtle } from '@/kit/detail/useSubtle';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import type { Check } from './productChecks';

/** How much of the form has been filled in. */
export function ChecklistHead({ checks }: { checks: readonly Check[] }) {
  const colors = useThemeColors();
  const done = checks.filter((check) => check.done).length;
  // Equal counts switch both the wording and the colours: 5 of 5 gives the ready message in the
  // success colour, while 3 of 5 gives the count and a bar 60% wide.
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
  /**
   * Turns unmet checks from the neutral colours to the danger one; met checks look the same either
   * way.
   */
  tried: boolean;
}

export function Checklist({ checks, tried, children }: ChecklistProps) {
  const colors = useThemeColors();
  const band = useSubtle(HEAD_BAND);
  const open = tried ? 'color-danger' : 'color-text';
  // Rows are keyed by their visible text, so two checks in one list must not share it. The ring
  // takes the danger colour even on a met check, but its border width is then 0 and nothing of it
  // shows.
  return (
    <Card style={{ overflow: 'hidden' }}>
      <View
        style={{ padding: 14, borderBottomWidth: 1, borderBottomColor: colors['color-border'], backgroundColor: band }}
      >
        <ChecklistHead checks={checks} />
      </View>
      <View style={{ gap: 10, padding: 14 }}>
        {checks.map(({ l, done }) => (
          <View key={l} style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
            <View
              style={{
                width: 16,
                height: 16,
                alignItems: 'center',
                justifyContent: 'center',
                borderRadius: 8,
                borderWidth: done ? 0 : 1.5,
                borderColor: colors[tried ? 'color-danger' : 'color-text-subtle'],
                backgroundColor: done ? colors['color-success'] : undefined,
              }}
            >
              {done && <CheckMark size={10} strokeWidth={4} color="#ffffff" />}
            </View>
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
      </View>
    </Card>
  );
}
