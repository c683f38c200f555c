import { useState } from 'react';
import { View } from 'react-native';

import { useUnits } from '@/client/products/useUnits';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { columnWidth } from '@/kit/detail/tableColumn';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { NumberInput } from '@/kit/fields/NumberInput';
import { Select } from '@/kit/fields/Select';
import { StepCard } from '@/kit/fields/StepCard';
import { PickSheet } from '@/kit/picker/PickSheet';
import { Field } from '@/kit/fields/Field';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { decimalDigits } from '@/rules/decimalDigits';
import { unitsOf } from '@/rules/inUnits';

import { figuresOf, packRemark, withPackUnit } from './productChecks';
import { RemarkLine } from './RemarkLine';
import type { StepProps } from './StepProps';

export function UnitsStep({ form: { draft, set, tried, errorOf } }: StepProps) {
  const colors = useThemeColors();
  const { data: units = [], isLoading, error } = useUnits();
  const [picking, setPicking] = useState<'base' | 'pack' | null>(null);
  const refused = errorOf('baseUnit');
  const figures = figuresOf(draft);
  const { stocked, inPacks, unit, packSize } = figures;
  const label = stocked ? 'Smallest unit you sell' : 'Unit';
  const close = () => setPicking(null);

  return (
    <StepCard n={3} title="Units & stock" sub="How you count it and how it arrives">
      <Field req label={label} error={refused}>
        <Select
          placeholder="Choose"
          bad={refused !== undefined || (tried && draft.baseUnit.trim() === '')}
          value={draft.baseUnit}
          onPress={() => setPicking('base')}
        />
      </Field>
      {stocked && (
        <>
          <Field label="Also bought or sold by the pack?">
            <ChoiceGroup
              value={inPacks ? 'yes' : 'no'}
              onChange={(answer) => set({ inPacks: answer === 'yes' })}
              options={[
                { value: 'no', label: `No, only per ${unit}` },
                { value: 'yes', label: 'Yes, in packs' },
              ]}
            />
          </Field>
          {inPacks && (
            <View style={{ gap: 5 }}>
              <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 }}>
                <Text size={13.5}>1</Text>
                <Select
                  compact
                  label="Pack unit"
                  placeholder="Pick…"
                  bad={tried && draft.packUnit === ''}
                  value={draft.packUnit}
                  onPress={() => setPicking('pack')}
                />
                <Text size={13.5}>contains</Text>
                <NumberInput
                  accessibilityLabel="Units per pack"
                  bad={(tried || draft.packUnit !== '') && packSize <= 1}
                  value={draft.packSize}
                  shape={decimalDigits}
                  onChangeText={(text) => set({ packSize: text })}
                  style={{ width: columnWidth(72), textAlign: 'right', fontWeight: 'bold' }}
                />
                <Text size={13.5}>{unitsOf(unit)}</Text>
              </View>
              <RemarkLine {...packRemark(draft.packUnit, figures)} />
            </View>
          )}
          <View
            style={{
              gap: 10,
              paddingVertical: 8,
              paddingHorizontal: 12,
              borderRadius: 10,
              borderWidth: 1,
              borderColor: colors['color-border'],
            }}
          >
            <SwitchRow
              label="Track stock count"
              hint="Sales and receipts update how many you have."
              value={draft.isTrackable}
              onChange={(isTrackable) => set({ isTrackable, trackBatches: isTrackable && draft.trackBatches })}
            />
            {draft.isTrackable && (
              <SwitchRow
                label="Track lot & expiry"
                tag="MEDICINES"
                hint="Enter lot & expiry on receiving. Sales pick earliest-expiring stock first."
                value={draft.trackBatches}
                onChange={(trackBatches) => set({ trackBatches })}
              />
            )}
          </View>
        </>
      )}

      <PickSheet
        visible={picking === 'base'}
        title={label}
        loading={isLoading}
        error={error}
        items={units.map(({ name, contentUnit }) => ({ id: name, label: name, sub: contentUnit ?? undefined }))}
        value={draft.baseUnit}
        onPick={(baseUnit) => set({ baseUnit })}
        onClose={close}
      />
      <PickSheet
        visible={picking === 'pack'}
        title="Pack unit"
        loading={isLoading}
        error={error}
        items={units.map(({ name, contentUnit }) => ({
          id: name,
          label: name,
          sub: contentUnit === null ? undefined : `contains ${contentUnit}`,
        }))}
        value={draft.packUnit}
        onPick={(packUnit) => set(withPackUnit(draft, packUnit, units))}
        onClose={close}
      />
    </StepCard>
  );
}
