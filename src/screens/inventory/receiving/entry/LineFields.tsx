import type { LineFlag } from '@/kit/entry/Flags';
import { inUnitBox, UnitBox } from '@/kit/entry/UnitBox';
import type { ChangeLine } from '@/kit/entry/useLineEntry';
import { DateField } from '@/kit/fields/DateField';
import { Input } from '@/kit/fields/Input';
import { Money } from '@/kit/fields/Money';
import { QuantityField } from '@/kit/fields/QuantityField';
import { MONO } from '@/kit/Figure';
import { isNoDate } from '@/rules/dateDigits';

import { typedCost, withOtherUnit, type EntryLine } from './EntryLine';
import { receivedUnit } from './lineUnits';
import { isCost, LOT_NEEDED } from '@/screens/inventory/receiving/receiptRules';

interface FieldProps {
  line: EntryLine;
  height: number;
  onChange: ChangeLine<EntryLine>;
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

interface ExpiryFieldProps extends FieldProps {
  flags: readonly LineFlag[];
  tried: boolean;
}

export function ExpiryField({ line, flags, tried, height, onChange }: ExpiryFieldProps) {
  return (
    <DateField
      isExpiry
      clearable
      label={`Expiry date of ${line.name}`}
      height={height}
      fontSize={13}
      bad={flags.some(({ tone }) => tone === 'danger') || (tried && isNoDate(line.expiry))}
      value={line.expiry}
      onChange={(expiry) => onChange(line.uid, (now) => ({ ...now, expiry }))}
    />
  );
}

export function QtyField({ line, bad, height, onChange }: FieldProps & { bad: boolean }) {
  const unit = receivedUnit(line);
  const hasPack = line.packSize !== null && line.packSize > 1;
  return (
    <UnitBox
      height={height}
      bad={bad}
      unit={unit}
      label={`Receive as ${unit}, tap to change`}
      onChangeUnit={hasPack ? () => onChange(line.uid, withOtherUnit) : undefined}
    >
      <QuantityField
        accessibilityLabel={`Quantity of ${line.name}`}
        placeholder="0"
        bad={bad}
        value={line.qty}
        onChange={(qty) => onChange(line.uid, (now) => ({ ...now, qty }))}
        style={inUnitBox()}
      />
    </UnitBox>
  );
}

export function CostField({ line, height, onChange }: FieldProps) {
  return (
    <Money
      accessibilityLabel={`Unit cost of ${line.name}`}
      height={height}
      bad={!isCost(line.unitCost)}
      value={line.costTxt}
      onChangeText={(costTxt) => onChange(line.uid, (now) => ({ ...now, ...typedCost(costTxt) }))}
    />
  );
}
