import { View } from 'react-native';

import { formatQty, type RecipientTally } from '@/client/inventory/distributionSummary';
import { Cell } from '@/kit/detail/Cell';
import { HeadRow } from '@/kit/detail/HeadRow';
import { RowBox } from '@/kit/detail/RowBox';
import { columnWidth } from '@/kit/detail/tableColumn';
import { Pill } from '@/kit/display/Pill';
import { Figure } from '@/kit/Figure';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { fmt } from '@/rules/fmt';

import { dateOrDash } from './lotTexts';

const W = { contact: 130, deliveries: 80, last: 100, share: 150 };

export function RecipientHead() {
  return (
    <HeadRow
      cols={[
        { l: 'RECIPIENT' },
        { l: 'CONTACT', w: W.contact },
        { l: 'DELIVERIES', w: W.deliveries },
        { l: 'LAST RECEIVED', w: W.last },
        { l: 'NET QTY · SHARE', w: W.share, right: true },
      ]}
    />
  );
}

interface RecipientLineProps {
  recipient: RecipientTally;
  /** In the columns of a table. */
  wide: boolean;
  last: boolean;
}

/** Somebody to call if the lot is recalled. */
export function RecipientLine({ recipient, wide, last }: RecipientLineProps) {
  const { name, license, contact, internal, deliveries } = recipient;
  const reached = contact ?? 'No contact on file';
  const received = dateOrDash(recipient.last);
  const who = (
    <View style={{ flex: 1, minWidth: 0, gap: 2 }}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 }}>
        <Text size={13} weight="semibold">
          {name}
        </Text>
        {internal && <Pill label="Internal" tone="muted" />}
      </View>
      <Figure size={11} color="color-text-muted" style={{ flexShrink: 1 }}>
        {license ?? '—'}
      </Figure>
    </View>
  );
  if (wide) {
    return (
      <RowBox last={last}>
        {who}
        <Cell selectable w={W.contact} numberOfLines={2} color={contact === null ? 'color-text-muted' : 'color-text'}>
          {reached}
        </Cell>
        <Cell w={W.deliveries}>{fmt.count(deliveries)}</Cell>
        <Cell w={W.last}>{received}</Cell>
        <View style={{ width: columnWidth(W.share), alignItems: 'flex-end' }}>
          <Share recipient={recipient} />
        </View>
      </RowBox>
    );
  }
  return (
    <RowBox last={last} style={{ flexDirection: 'column', alignItems: 'stretch', gap: 4 }}>
      <View style={{ flexDirection: 'row', gap: 12 }}>
        {who}
        <Share recipient={recipient} />
      </View>
      <Text selectable size={12} color="color-text-muted">
        {`${reached} · ${deliveries} ${deliveries === 1 ? 'delivery' : 'deliveries'} · last ${received}`}
      </Text>
    </RowBox>
  );
}

function Share({ recipient: { qty, share } }: { recipient: RecipientTally }) {
  const colors = useThemeColors();
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
      <View style={{ width: 56, height: 6, borderRadius: 3, backgroundColor: colors['color-surface-muted'] }}>
        <View style={{ width: `${share}%`, height: 6, borderRadius: 3, backgroundColor: colors['color-brand'] }} />
      </View>
      <Figure size={13} weight="bold">
        {formatQty(qty)}
      </Figure>
    </View>
  );
}
