import ChevronsUpDown from 'lucide-react-native/icons/chevrons-up-down';
import { View } from 'react-native';

import { DateField } from '@/kit/fields/DateField';
import { Input } from '@/kit/fields/Input';
import { Money } from '@/kit/fields/Money';
import { QuantityField } from '@/kit/fields/QuantityField';
import { MONO } from '@/kit/Figure';
import { linesOf } from '@/kit/letters';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

import { typedCost, withOtherUnit, type EntryLine } from './EntryLine';
import { receivedUnit } from './lineUnits';
import { LOT_NEEDED, type LineFlag } from '@/screens/inventory/receiving/receiptRules';

/** Null removes the line. */
export type ChangeLine = (uid: string, change: (line: EntryLine) => EntryLine | null) => void;

interface FieldProps {
  line: EntryLine;
  height: number;
  onChange: ChangeLine;
}

export function LotField({ line, flags, height, onChange }: FieldProps & { flags: readonly LineFlag[] }) {
  return (
    <Input
      accessibilityLabel={`Lot number of ${line.name}`}
      placeholder="LOT-001"
      autoCapitalize="characters"
      autoCorrect={false}
      bad={flags.some(({ text }) => text === LOT_NEEDED)}
      value={line.lot}
      onChangeText={(lot) => onChange(line.uid, (now) => ({ ...now, lot }))}
      style={{ height, fontFamily: MONO, fontSize: 13 }}
    />
  );
}

export function ExpiryField({ line, flags, height, onChange }: FieldProps & { flags: readonly LineFlag[] }) {
  return (
    <DateField
      clearable
      label={`Expiry date of ${line.name}`}
      height={height}
      fontSize={13}
      bad={flags.some(({ tone }) => tone === 'danger')}
      value={line.expiry}
      onChange={(expiry) => onChange(line.uid, (now) => ({ ...now, expiry }))}
    />
  );
}

/** The quantity with its unit, which a press changes where the product comes in packs. */
export function QtyField({ line, bad, height, onChange }: FieldProps & { bad: boolean }) {
  const colors = useThemeColors();
  const unit = receivedUnit(line);
  return (
    <View
      style={{
        height,
        flexDirection: 'row',
        borderRadius: 9,
        borderWidth: 1,
        borderColor: colors[bad ? 'color-danger' : 'color-input-border'],
        backgroundColor: colors['color-input-bg'],
      }}
    >
      <QuantityField
        accessibilityLabel={`Quantity of ${line.name}`}
        bad={bad}
        value={line.qty}
        onChange={(qty) => onChange(line.uid, (now) => ({ ...now, qty }))}
        style={{
          flex: 1,
          minWidth: 0,
          height: '100%',
          paddingHorizontal: 8,
          borderWidth: 0,
          backgroundColor: 'transparent',
        }}
      />
      {line.packSize !== null && line.packSize > 1 ? (
        <Tappable
          accessibilityLabel={`Receive as ${unit}, tap to change`}
          hitSlop={{ top: 4, bottom: 4 }}
          onPress={() => onChange(line.uid, withOtherUnit)}
          style={{
            maxWidth: '62%',
            flexDirection: 'row',
            alignItems: 'center',
            gap: 3,
            paddingHorizontal: 8,
            borderLeftWidth: 1,
            borderLeftColor: colors['color-input-border'],
          }}
        >
          <Text size={12.5} weight="semibold" color="color-brand-strong" numberOfLines={1} style={{ flexShrink: 1 }}>
            {unit}
          </Text>
          <ChevronsUpDown size={12} color={colors['color-brand-strong']} />
        </Tappable>
      ) : (
        <Text
          size={12.5}
          color="color-text-muted"
          numberOfLines={1}
          style={{ maxWidth: '50%', alignSelf: 'center', paddingRight: 11 }}
        >
          {unit}
        </Text>
      )}
    </View>
  );
}

export function CostField({ line, height, onChange }: FieldProps) {
  return (
    <Money
      accessibilityLabel={`Unit cost of ${line.name}`}
      height={height}
      bad={!(line.unitCost >= 0)}
      value={line.costTxt}
      onChangeText={(costTxt) => onChange(line.uid, (now) => ({ ...now, ...typedCost(costTxt) }))}
    />
  );
}

export function Flags({ flags }: { flags: readonly LineFlag[] }) {
  const colors = useThemeColors();
  return flags.map(({ text, tone }) => {
    const ink = tone === 'danger' ? 'color-danger' : 'color-warning';
    return (
      <View key={text} style={{ flexDirection: 'row', alignItems: 'center', gap: 5 }}>
        <View style={{ width: 6, height: 6, borderRadius: 3, backgroundColor: colors[ink] }} />
        <Text size={11.5} weight="medium" color={ink}>
          {text}
        </Text>
      </View>
    );
  });
}

export function Cap({ children }: { children: string }) {
  return (
    <Text
      size={10}
      weight="semibold"
      color="color-text-muted"
      numberOfLines={linesOf(1)}
      style={{ letterSpacing: 0.2 }}
    >
      {children}
    </Text>
  );
}
