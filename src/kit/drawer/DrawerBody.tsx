import ChevronRight from 'lucide-react-native/icons/chevron-right';
import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { areLettersHuge, filling, linesOf, wordWidth } from '@/kit/letters';
import { Eyebrow } from '@/kit/Eyebrow';
import { Figure } from '@/kit/Figure';
import { Note } from '@/kit/display/Note';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColor, useThemeColors } from '@/kit/theme/tokens';

import type { DrawerItem, DrawerModel, DrawerSection, DrawerTotal } from './DrawerModel';

export function DrawerBody({ model, children }: PropsWithChildren<{ model: DrawerModel }>) {
  const { customer = '', branch = '', itemsTitle = 'ITEMS', itemsEmpty, items, totals, sections = [], note } = model;
  return (
    <>
      {customer !== '' && (
        <View accessible style={{ gap: 2 }}>
          <Eyebrow>CUSTOMER</Eyebrow>
          <Text weight="bold">{customer}</Text>
          {branch !== '' && (
            <Text size={12} color="color-text-muted">
              {branch}
            </Text>
          )}
        </View>
      )}
      {(items.length > 0 || itemsEmpty !== undefined) && (
        <View>
          <Eyebrow>{itemsTitle}</Eyebrow>
          {items.length === 0 && (
            <Text size={13} color="color-text-muted" style={{ paddingTop: 6 }}>
              {itemsEmpty}
            </Text>
          )}
          {items.map((item) => (
            <ItemLine key={item.key} item={item} />
          ))}
        </View>
      )}
      {totals.length > 0 && (
        <View>
          {totals.map((total, index) => (
            <TotalLine key={index} total={total} />
          ))}
        </View>
      )}
      {sections.map((section, index) => (
        <SectionRows key={index} section={section} />
      ))}
      {note && <Note text={note.text} tone={note.tone === 'red' ? 'danger' : 'warning'} />}
      {children}
    </>
  );
}

function ItemLine({ item: { name, batch = '', qtyPrice = '', total, sub = '', onPress } }: { item: DrawerItem }) {
  const colors = useThemeColors();
  const style = {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 10,
    paddingVertical: 10,
    borderBottomWidth: 1,
    borderBottomColor: colors['color-divider'],
  } as const;
  const content = (
    <>
      <View style={[filling(Math.max(wordWidth(name, 14.5), wordWidth(qtyPrice, 12))), { gap: 1 }]}>
        <Text size={13.5} weight="medium" numberOfLines={linesOf(2)}>
          {name}
        </Text>
        {batch !== '' && (
          <Text size={11.5} color="color-text-subtle" numberOfLines={linesOf(1)}>
            {batch}
          </Text>
        )}
        {qtyPrice !== '' && (
          <Figure size={12} color="color-text-muted">
            {qtyPrice}
          </Figure>
        )}
      </View>
      <View style={{ alignItems: 'flex-end' }}>
        <Figure size={13} weight="bold">
          {total}
        </Figure>
        {sub !== '' && (
          <Text size={11} color="color-text-subtle">
            {sub}
          </Text>
        )}
      </View>
      {onPress && <ChevronRight size={16} color={colors['color-text-subtle']} />}
    </>
  );
  if (!onPress) {
    return (
      <View accessible style={style}>
        {content}
      </View>
    );
  }
  return (
    <Tappable feedback="none" onPress={onPress} style={style}>
      {content}
    </Tappable>
  );
}

const TOTAL_INK = { danger: 'color-danger', ok: 'color-success', warn: 'color-warning' } as const;

const TOTAL_SIZES = {
  big: { label: 16, value: 19, pad: 10 },
  middle: { label: 13, value: 13, pad: 5 },
  small: { label: 12, value: 12, pad: 3 },
};

function TotalLine({ total: { k, v, big = false, small = false, divider = false, tone } }: { total: DrawerTotal }) {
  const line = useThemeColor('color-border');
  const size = TOTAL_SIZES[big ? 'big' : small ? 'small' : 'middle'];
  return (
    <View
      accessible
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'baseline',
        columnGap: 12,
        paddingVertical: size.pad,
        ...(divider && { marginTop: 6, paddingTop: size.pad + 4, borderTopWidth: 1, borderTopColor: line }),
      }}
    >
      <Text
        size={size.label}
        weight={big ? 'extrabold' : 'regular'}
        color={big ? 'color-text' : 'color-text-muted'}
        style={{ flexShrink: 1, minWidth: 0 }}
      >
        {k}
      </Text>
      <Figure
        size={size.value}
        weight={big ? 'extrabold' : 'semibold'}
        color={tone && TOTAL_INK[tone]}
        style={{ marginLeft: 'auto' }}
      >
        {v}
      </Figure>
    </View>
  );
}

function SectionRows({ section: { title = '', rows } }: { section: DrawerSection }) {
  // Beside some labels, very large letters leave no room for the value: it goes below.
  const wraps = areLettersHuge();
  return (
    <View style={{ gap: 8 }}>
      {title !== '' && <Eyebrow>{title}</Eyebrow>}
      {rows.map(({ k, v, mono = false }, index) => {
        const Value = mono ? Figure : Text;
        return (
          <View
            key={index}
            accessible
            style={{ flexDirection: 'row', flexWrap: wraps ? 'wrap' : 'nowrap', alignItems: 'baseline', columnGap: 16 }}
          >
            <Text size={13} color="color-text-muted" style={{ maxWidth: wraps ? '100%' : '50%' }}>
              {k}
            </Text>
            <Value
              selectable
              size={13}
              weight="medium"
              style={wraps ? { flexShrink: 1, marginLeft: 'auto' } : { flex: 1, textAlign: 'right' }}
            >
              {v === '' ? '—' : v}
            </Value>
          </View>
        );
      })}
    </View>
  );
}
