import { View } from 'react-native';

import type { OrderItem } from '@/client/orders/orders';
import { Cell } from '@/kit/detail/Cell';
import { HeadRow } from '@/kit/detail/HeadRow';
import { RowBox } from '@/kit/detail/RowBox';
import { Pill } from '@/kit/display/Pill';
import { Figure } from '@/kit/Figure';
import { areLettersHuge, wordWidth } from '@/kit/letters';
import { Text } from '@/kit/Text';
import { fmt, peso } from '@/rules/fmt';

const W = { qty: 84, price: 96, discount: 96, total: 104 };

interface OrderItemsProps {
  items: readonly OrderItem[];
  notes: string | null;
  /** There is room for columns. */
  wide: boolean;
}

export function OrderItems({ items, notes, wide }: OrderItemsProps) {
  const Line = wide ? ItemRow : ItemCard;
  return (
    <>
      {wide && (
        <HeadRow
          cols={[
            { l: 'PRODUCT' },
            { l: 'QTY', w: W.qty, right: true },
            { l: 'UNIT PRICE', w: W.price, right: true },
            { l: 'DISCOUNT', w: W.discount, right: true },
            { l: 'TOTAL', w: W.total, right: true },
          ]}
        />
      )}
      {items.map((item, index) => (
        <Line key={item.id} item={item} last={notes === null && index === items.length - 1} />
      ))}
      {notes !== null && (
        <View style={{ gap: 4, padding: 14 }}>
          <Text size={11} weight="semibold" color="color-text-muted">
            Notes
          </Text>
          <Text size={13}>{notes}</Text>
        </View>
      )}
    </>
  );
}

interface ItemProps {
  item: OrderItem;
  last: boolean;
}

function ItemRow({ item, last }: ItemProps) {
  const { price, discount, total } = item;
  return (
    <RowBox last={last}>
      <Product item={item} />
      <Cell right w={W.qty}>
        {quantity(item)}
      </Cell>
      <Cell mono right w={W.price}>
        {peso(price)}
      </Cell>
      <Cell mono right w={W.discount} color="color-text-muted">
        {discount > 0 ? `−${peso(discount)}` : '—'}
      </Cell>
      <Cell mono right w={W.total} weight="bold">
        {peso(total)}
      </Cell>
    </RowBox>
  );
}

function ItemCard({ item, last }: ItemProps) {
  const { price, discount, total } = item;
  const sold = `${quantity(item)} × ${peso(price)}`;
  // The joiner keeps the sign on the line of its amount.
  const below = discount > 0 ? `${sold}  ·  −\u2060${peso(discount)}` : sold;
  return (
    <RowBox last={last} style={{ flexWrap: 'wrap', alignItems: 'flex-start', justifyContent: 'flex-end' }}>
      <Product item={item} below={below} alone={areLettersHuge()} />
      <Figure size={13.5} weight="bold">
        {peso(total)}
      </Figure>
    </RowBox>
  );
}

interface ProductProps {
  item: OrderItem;
  below?: string;
  /** With very large letters, it is alone on its line. */
  alone?: boolean;
}

function Product({ item, below = '', alone = false }: ProductProps) {
  const { name, variant, lots, returned } = item;
  return (
    <View style={[{ gap: 3 }, alone ? { width: '100%' } : { flex: 1, minWidth: wordWidth(below, 12.5) }]}>
      <Text size={13} weight="semibold">
        {[name, variant].filter(Boolean).join(' — ')}
      </Text>
      {below !== '' && (
        <Text size={12.5} color="color-text-muted">
          {below}
        </Text>
      )}
      {lots.map(
        ({ no, expiry }) =>
          no !== null && (
            <Figure key={`${no} ${expiry}`} size={11.5} color="color-text-muted">
              {expiry ? `Lot ${no} · Exp ${fmt.dateShort(expiry)}` : `Lot ${no}`}
            </Figure>
          ),
      )}
      {returned > 0 && <Pill tone="warning" label={`${fmt.qty(returned)} returned`} />}
    </View>
  );
}

function quantity({ qty, unit }: OrderItem): string {
  return [fmt.qty(qty), unit].filter(Boolean).join(' ');
}
