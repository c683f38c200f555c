import { memo } from 'react';
import { View } from 'react-native';

import { Cell } from '@/kit/detail/Cell';
import { HeadRow } from '@/kit/detail/HeadRow';
import { columnWidth } from '@/kit/detail/tableColumn';
import { Flags } from '@/kit/entry/Flags';
import { RemoveButton } from '@/kit/entry/RemoveButton';
import { inUnitBox, UnitBox } from '@/kit/entry/UnitBox';
import { LINE_HEIGHT as HIGH, NO_WIDTH, TableLine } from '@/kit/entry/TableLine';
import { Figure } from '@/kit/Figure';
import { Text } from '@/kit/Text';
import { fmt, peso } from '@/rules/fmt';
import { pesos } from '@/rules/money';

import { BatchField, DiscountField, lineFlags, PriceField, QtyInput, VariantField } from './LineFields';
import type { LineProps } from './LineProps';
import {
  computeLine,
  lineName,
  lineStock,
  offersLots,
  packSize,
  quantityProblem,
  unitOf,
  withOtherUnit,
  type OrderEntryLine,
} from './orderLine';

const W = { batch: 150, qty: 132, price: 128, discount: 100, total: 112, remove: 30 };

export function LineTableHead() {
  return (
    <HeadRow
      cols={[
        { l: '#', w: NO_WIDTH },
        { l: 'PRODUCT' },
        { l: 'BATCH', w: W.batch },
        { l: 'QTY', w: W.qty },
        { l: 'UNIT PRICE', w: W.price },
        { l: 'DISCOUNT', w: W.discount },
        { l: 'TOTAL', w: W.total, right: true },
        { l: '', w: W.remove },
      ]}
    />
  );
}

/** One line of an order on a wide screen. */
export const LineRow = memo(function LineRow(props: LineProps) {
  const { line, no, today, levels, canPrice, flashed, onChange, refused, onRefused } = props;
  const { product, variant } = line;
  const computed = computeLine(line, levels);
  const discount = computed?.lineDiscountAmount ?? 0;
  const unit = unitOf(line);
  const field = { line, height: HIGH, onChange };
  return (
    <TableLine no={String(no)} flashed={flashed} refused={refused} onRefused={onRefused}>
      <View style={{ flex: 1, minWidth: 0, minHeight: HIGH, justifyContent: 'center', gap: 2 }}>
        <Text size={13} weight="semibold">
          {lineName(line)}
        </Text>
        <Text size={11.5} color="color-text-muted">
          {factsOf(line)}
        </Text>
        {product.has_variants && <VariantField {...field} today={today} />}
        <Flags flags={lineFlags(line, today)} />
      </View>
      <View style={{ width: columnWidth(W.batch), minHeight: HIGH, justifyContent: 'center' }}>
        {offersLots(line, today) && (!product.has_variants || variant) ? (
          <BatchField {...field} today={today} />
        ) : (
          <Text size={11.5} color="color-text-muted">
            Not batch-tracked
          </Text>
        )}
      </View>
      <View style={{ width: columnWidth(W.qty) }}>
        <UnitBox
          height={HIGH}
          bad={quantityProblem(line) !== null}
          unit={unit}
          label={`Sell ${product.name} as ${unit}, tap to change`}
          onChangeUnit={packSize(product) === null ? undefined : () => onChange(line.uid, withOtherUnit)}
        >
          <QtyInput line={line} onChange={onChange} style={[inUnitBox(), { textAlign: 'right' }]} />
        </UnitBox>
      </View>
      <View style={{ width: columnWidth(W.price) }}>
        <PriceField brief {...field} levels={levels} canPrice={canPrice} />
      </View>
      <View style={{ width: columnWidth(W.discount) }}>
        <DiscountField {...field} />
      </View>
      <View style={{ width: columnWidth(W.total), minHeight: HIGH, alignItems: 'flex-end', justifyContent: 'center' }}>
        <Cell mono right w={W.total} size={13} weight="bold">
          {computed ? peso(pesos(computed.lineTotal)) : '—'}
        </Cell>
        {discount > 0 && (
          <Figure size={11.5} color="color-success">
            {`− ${peso(pesos(discount))}`}
          </Figure>
        )}
      </View>
      <View style={{ width: columnWidth(W.remove), minHeight: HIGH, justifyContent: 'center' }}>
        <RemoveButton name={product.name} onPress={() => onChange(line.uid, () => null)} />
      </View>
    </TableLine>
  );
});

function factsOf(line: OrderEntryLine): string {
  const stock = lineStock(line);
  const left = stock === Infinity ? 'Service' : `${fmt.exactQty(stock)} ${line.batch ? 'in lot' : 'in stock'}`;
  return [line.product.sku, left].filter(Boolean).join(' · ');
}
