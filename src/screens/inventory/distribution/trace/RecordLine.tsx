import { View } from 'react-native';

import { formatQty, qtyIn, type BalancedRecord, type BatchSummary } from '@/client/inventory/distributionSummary';
import { Cell } from '@/kit/detail/Cell';
import { HeadRow } from '@/kit/detail/HeadRow';
import { RowBox } from '@/kit/detail/RowBox';
import { columnWidth } from '@/kit/detail/tableColumn';
import { Pill } from '@/kit/display/Pill';
import { Figure } from '@/kit/Figure';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { counted } from '@/rules/fmt';

import { channelPill, dateOrDash } from './lotTexts';

const W = { date: 80, channel: 84, reference: 92, qty: 74, balance: 84 };

export function RecordHead() {
  return (
    <HeadRow
      cols={[
        { l: 'DATE', w: W.date },
        { l: 'RECIPIENT' },
        { l: 'CHANNEL', w: W.channel },
        { l: 'REFERENCE', w: W.reference },
        { l: 'QTY', w: W.qty, right: true },
        { l: 'BALANCE', w: W.balance, right: true },
      ]}
    />
  );
}

interface RecordLineProps {
  record: BalancedRecord;
  /** The whole lot has been recalled. */
  recalled: boolean;
  /** In the columns of a table. */
  wide: boolean;
}

/** Goods that went to somebody or came back, and the quantity left afterwards. */
export function RecordLine({ record, recalled, wide }: RecordLineProps) {
  const colors = useThemeColors();
  const { at, recipient, license, channel, reference, qty, balance } = record;
  const tint = (recalled || record.recalled) && { backgroundColor: colors['color-danger-soft'] };
  const ink = qty < 0 ? 'color-danger' : 'color-text';
  if (wide) {
    return (
      <RowBox style={tint}>
        <Cell w={W.date}>{dateOrDash(at)}</Cell>
        <Who name={recipient} license={license} />
        <View style={{ width: columnWidth(W.channel) }}>
          <Pill {...channelPill(channel)} />
        </View>
        <Cell mono w={W.reference} size={11.5} numberOfLines={2}>
          {reference ?? '—'}
        </Cell>
        <Cell mono right w={W.qty} weight="bold" color={ink}>
          {formatQty(qty)}
        </Cell>
        <Cell mono right w={W.balance} color="color-text-muted">
          {formatQty(balance)}
        </Cell>
      </RowBox>
    );
  }
  return (
    <RowBox style={[{ flexDirection: 'column', alignItems: 'stretch', gap: 6 }, tint]}>
      <View style={{ flexDirection: 'row', gap: 12 }}>
        <Who name={recipient} license={license} />
        <View style={{ alignItems: 'flex-end' }}>
          <Figure size={13.5} weight="bold" color={ink}>
            {formatQty(qty)}
          </Figure>
          <Figure size={11} color="color-text-muted">
            {`bal ${formatQty(balance)}`}
          </Figure>
        </View>
      </View>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8, rowGap: 4 }}>
        <Pill {...channelPill(channel)} />
        {reference !== null && (
          <Figure size={11.5} color="color-text-muted" style={{ flexShrink: 1 }}>
            {reference}
          </Figure>
        )}
        <Text size={11.5} color="color-text-muted">
          {dateOrDash(at)}
        </Text>
      </View>
    </RowBox>
  );
}

/** A recipient, with their licence below. */
function Who({ name, license }: { name: string | null; license: string | null }) {
  return (
    <View style={{ flex: 1, minWidth: 0 }}>
      <Text size={13} weight="semibold">
        {name ?? '—'}
      </Text>
      <Figure size={11} color="color-text-muted" style={{ flexShrink: 1 }}>
        {license ?? '—'}
      </Figure>
    </View>
  );
}

interface RecordTotalProps {
  summary: BatchSummary;
  unit: string;
  wide: boolean;
}

export function RecordTotal({ summary, unit, wide }: RecordTotalProps) {
  const { records, net, finalBalance } = summary;
  return (
    <RowBox last>
      <Text size={12.5} weight="semibold" color="color-text-muted" style={{ flex: 1 }}>
        {`Net distributed · ${counted(records.length, 'record')}`}
      </Text>
      <Figure size={13} weight="bold">
        {qtyIn(net, unit)}
      </Figure>
      {wide && (
        <Cell mono right w={W.balance} color="color-text-muted">
          {qtyIn(finalBalance, unit)}
        </Cell>
      )}
    </RowBox>
  );
}
