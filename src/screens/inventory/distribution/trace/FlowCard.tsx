import { View } from 'react-native';

import { formatPct, formatQty, qtyIn, type BatchSummary } from '@/client/inventory/distributionSummary';
import { Card } from '@/kit/Card';
import { StackBar } from '@/kit/detail/StackBar';
import { Eyebrow } from '@/kit/Eyebrow';
import { Figure } from '@/kit/Figure';
import { Text } from '@/kit/Text';
import { useThemeColors, type ThemeToken } from '@/kit/theme/tokens';
import { fmt } from '@/rules/fmt';

interface FlowCardProps {
  summary: BatchSummary;
  unit: string;
  recalled: boolean;
}

/** How much of a lot went where. */
export function FlowCard({ summary, unit, recalled }: FlowCardProps) {
  const colors = useThemeColors();
  const { received, net, remaining, returned, distributedPct, recipients, internalCount, segments } = summary;
  const branches = internalCount > 0 ? `incl. ${internalCount} ${internalCount === 1 ? 'branch' : 'branches'}` : '';
  return (
    <Card style={{ gap: 12, padding: 14 }}>
      <View style={{ gap: 4 }}>
        <Eyebrow>WHERE THIS BATCH WENT</Eyebrow>
        {received > 0 && (
          <Text size={13} color="color-text-muted">
            <Text size={13} weight="bold">
              {formatPct(distributedPct)}
            </Text>
            {` of received stock is out${returned > 0 ? ` · ${qtyIn(returned, unit)} returned` : ''}`}
          </Text>
        )}
      </View>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', rowGap: 12 }}>
        <Quantity label="Received" value={formatQty(received)} note={unit} />
        <Quantity label="Distributed (net)" value={formatQty(net)} note={unit} color="color-info" />
        <Quantity
          label="Remaining"
          value={formatQty(remaining)}
          note={unit}
          color={recalled ? 'color-danger' : undefined}
        />
        <Quantity label="Recipients" value={fmt.count(recipients.length)} note={branches} />
      </View>
      {received > 0 && (
        <>
          <StackBar
            height={10}
            parts={segments.map(({ qty, color }) => ({ v: qty, c: colors[color] }))}
            label={segments.map(({ label, qty }) => `${label} ${formatQty(qty)}`).join(', ')}
          />
          <View style={{ flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 6 }}>
            {segments.map(({ key, label, color, qty, pct }) => (
              <View key={key} accessible style={{ flexDirection: 'row', alignItems: 'center', gap: 6 }}>
                <View
                  style={{
                    width: 10,
                    height: 10,
                    borderRadius: 3,
                    // The remaining quantity has the colour of the background.
                    borderWidth: key === 'remaining' ? 1 : 0,
                    borderColor: colors['color-text-subtle'],
                    backgroundColor: colors[color],
                  }}
                />
                <Text size={12} color="color-text-muted">
                  {label}
                </Text>
                <Figure size={12} weight="semibold">
                  {formatQty(qty)}
                </Figure>
                <Text size={11} color="color-text-subtle">
                  {formatPct(pct)}
                </Text>
              </View>
            ))}
          </View>
        </>
      )}
    </Card>
  );
}

interface QuantityProps {
  label: string;
  value: string;
  note: string;
  color?: ThemeToken;
}

function Quantity({ label, value, note, color }: QuantityProps) {
  return (
    <View accessible style={{ width: '50%', paddingRight: 8 }}>
      <Text size={11.5} color="color-text-muted">
        {label}
      </Text>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 6 }}>
        <Figure size={20} weight="bold" color={color} style={{ flexShrink: 1 }}>
          {value}
        </Figure>
        {note !== '' && (
          <Text size={12} color="color-text-muted">
            {note}
          </Text>
        )}
      </View>
    </View>
  );
}
