import { useState } from 'react';

import { useSavePriceLevel } from '@/client/products/usePriceLevels';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Input } from '@/kit/fields/Input';
import { NumberInput } from '@/kit/fields/NumberInput';
import { RecordForm } from '@/kit/records/RecordForm';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { digits } from '@/rules/digits';

import { isMarkupValid, levelBody, type LevelDraft } from './levelDraft';

const upperCase = (text: string) => text.toUpperCase();

interface LevelFormProps {
  initial: LevelDraft;
  place: string;
  onClose: () => void;
}

export function LevelForm({ initial, place, onClose }: LevelFormProps) {
  const [draft, setDraft] = useState(initial);
  const write = useSavePriceLevel();
  const markupValid = isMarkupValid(draft.markup);
  const set = (change: Partial<LevelDraft>) => setDraft({ ...draft, ...change });
  const save = () => write.mutate({ body: levelBody(draft), id: draft.id }, { onSuccess: onClose });

  return (
    <RecordForm
      title={draft.id === undefined ? 'New price level' : 'Edit price level'}
      place={place}
      blocked={draft.name.trim() === '' || !markupValid}
      saving={write.isPending}
      onSave={save}
      onClose={onClose}
    >
      <Field req label="Name">
        <Input placeholder="e.g. Wholesale" value={draft.name} onChangeText={(name) => set({ name })} />
      </Field>
      <Pair short>
        <Field label="Code">
          <Input
            placeholder="WHS"
            autoCapitalize="characters"
            autoCorrect={false}
            value={draft.code}
            shape={upperCase}
            onChangeText={(code) => set({ code })}
          />
        </Field>
        <Field label="Markup %" error={markupValid ? null : 'Markup must be between 0 and 1000.'}>
          <NumberInput
            placeholder="0"
            bad={!markupValid}
            value={draft.markup}
            onChangeText={(markup) => set({ markup })}
          />
        </Field>
      </Pair>
      <Field label="Description">
        <Input placeholder="Optional" value={draft.description} onChangeText={(description) => set({ description })} />
      </Field>
      <Field label="Sort order">
        <NumberInput
          keyboardType="number-pad"
          value={draft.sortOrder}
          shape={digits}
          onChangeText={(sortOrder) => set({ sortOrder })}
        />
      </Field>
      <SwitchRow
        label="Default level"
        hint="Carries the product's selling price"
        value={draft.isDefault}
        onChange={(isDefault) => set({ isDefault })}
      />
      <SwitchRow label="Active" value={draft.isActive} onChange={(isActive) => set({ isActive })} />
    </RecordForm>
  );
}
