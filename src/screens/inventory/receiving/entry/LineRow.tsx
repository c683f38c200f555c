import { memo } from 'react';
import { View } from 'react-native';

import { baseQty, isPackLine } from '@/client/inventory/ReceiptLine';
import { Cell } from '@/kit/detail/Cell';
import { HeadRow } from '@/kit/detail/HeadRow';
import { columnWidth } from '@/kit/detail/tableColumn';
import { Flags } from '@/kit/entry/Flags';
import { RemoveButton } from '@/kit/entry/RemoveButton';
import { LINE_HEIGHT as HIGH, NO_WIDTH, TableLine } from '@/kit/entry/TableLine';
import { Text } from '@/kit/Text';
import { fmt, peso } from '@/rules/fmt';
import { productCode } from '@/rules/productCode';

import { CostField, ExpiryField, LotField, QtyField } from './LineFields';
import type { LineProps } from './LineProps';
import { costUnit, stockUnit } from './lineUnits';
import { PriceButton } from './PriceButton';
import { lineCost, lineFlags } from '@/screens/inventory/receiving/receiptRules';

const W = { lot: 130, expiry: 138, qty: 112, cost: 128, total: 112, remove: 28 };

export function LineTableHead() {
  return (
    <HeadRow
      cols={[
        { l: '#', w: NO_WIDTH },
        { l: 'PRODUCT' },
        { l: 'LOT NO.', w: W.lot },
        { l: 'EXPIRY', w: W.expiry },
        { l: 'QUANTITY', w: W.qty },
        { l: 'UNIT COST', w: W.cost },
        { l: 'LINE TOTAL', w: W.total, right: true },
        { l: '', w: W.remove },
      ]}
    />
  );
}

/** One line of a delivery on a wide screen. */
export const LineRow = memo(function LineRow(props: LineProps) {
  const { line, no, date, tried, canPrice, levels, onChange, onPrice, refused, onRefused } = props;
  const flags = lineFlags(line, date);
  const code = productCode(line);
  const field = { line, height: HIGH, onChange };
  return (
    <TableLine no={String(no).padStart(2, '0')} refused={refused} onRefused={onRefused}>
      <View style={{ flex: 1, minWidth: 0, minHeight: HIGH, justifyContent: 'center', gap: 2 }}>
        <Text size={13} weight="semibold">
          {line.name}
        </Text>
        {code !== null && (
          <Text size={11.5} color="color-text-muted" numberOfLines={1}>
            {code}
          </Text>
        )}
        <Flags flags={flags} />
      </View>
      {line.trackBatches ? (
        <>
          <View style={{ width: columnWidth(W.lot) }}>
            <LotField {...field} flags={flags} />
          </View>
          <View style={{ width: columnWidth(W.expiry) }}>
            <ExpiryField {...field} flags={flags} tried={tried} />
          </View>
        </>
      ) : (
        <View style={{ width: columnWidth(W.lot + W.expiry) + 10, minHeight: HIGH, justifyContent: 'center' }}>
          <Text size={11.5} color="color-text-muted">
            No lot / expiry — batch tracking off
          </Text>
        </View>
      )}
      <View style={{ width: columnWidth(W.qty), gap: 3 }}>
        <QtyField {...field} bad={tried && !(line.qty > 0)} />
        {isPackLine(line) && (
          <Text size={11.5} weight="medium" color="color-success" style={{ textAlign: 'right' }}>
            {`= ${fmt.qty(baseQty(line))} ${stockUnit(line)}`}
          </Text>
        )}
      </View>
      <View style={{ width: columnWidth(W.cost), gap: 3 }}>
        <CostField {...field} />
        <Text size={11.5} color="color-text-muted" numberOfLines={1} style={{ textAlign: 'right' }}>
          per {costUnit(line)}
        </Text>
      </View>
      <View style={{ width: columnWidth(W.total), alignItems: 'flex-end', gap: 3 }}>
        <Cell mono right w={W.total} size={13} weight="bold" style={{ lineHeight: canPrice ? 24 : HIGH }}>
          {peso(lineCost(line))}
        </Cell>
        {canPrice && <PriceButton pill line={line} levels={levels} onPress={() => onPrice(line)} />}
      </View>
      <View style={{ width: columnWidth(W.remove), minHeight: HIGH, justifyContent: 'center' }}>
        <RemoveButton name={line.name} onPress={() => onChange(line.uid, () => null)} />
      </View>
    </TableLine>
  );
});
