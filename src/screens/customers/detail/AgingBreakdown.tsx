import { View } from 'react-native';

import { StackBar } from '@/kit/detail/StackBar';
import { Figure } from '@/kit/Figure';
import { wholeWords } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { peso } from '@/rules/fmt';

/** From amounts that aren't due yet to those that are the longest overdue. */
const TINTS = {
  current: 'color-success',
  soon: '#84CC16',
  late: 'color-warning',
  later: '#F97316',
  latest: 'color-danger',
} as const;

/** With very large letters, an amount stands below its label. */
const LINE = { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8 } as const;

export interface AgingBucket {
  label: string;
  amount: number;
  tint: keyof typeof TINTS;
}

/** What a customer owes, by how late it is. */
export function AgingBreakdown({ buckets }: { buckets: readonly AgingBucket[] }) {
  const colors: Readonly<Record<string, string>> = useThemeColors();
  const tintOf = ({ tint }: AgingBucket) => colors[TINTS[tint]] ?? TINTS[tint];
  return (
    <View style={{ gap: 10 }}>
      <StackBar height={10} parts={buckets.map((bucket) => ({ v: bucket.amount, c: tintOf(bucket) }))} />
      {buckets.map((bucket) => (
        <View key={bucket.label} accessible style={LINE}>
          <View style={{ width: 8, height: 8, borderRadius: 4, backgroundColor: tintOf(bucket) }} />
          <Text size={13} color="color-text-muted" style={{ flex: 1, minWidth: wholeWords(bucket.label, 13) }}>
            {bucket.label}
          </Text>
          <Figure
            size={13}
            weight="semibold"
            color={bucket.amount > 0 && bucket.tint !== 'current' ? 'color-danger' : 'color-text'}
            style={{ marginLeft: 'auto' }}
          >
            {peso(bucket.amount)}
          </Figure>
        </View>
      ))}
    </View>
  );
}
