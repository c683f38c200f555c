import type { LevelDraft } from '@/client/products/priceLevels';
import { useSavePriceLevel } from '@/client/products/usePriceLevels';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Pair } from '@/kit/fields/Pair';
import { FormNumber } from '@/kit/form/FormNumber';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { digits } from '@/rules/digits';

import { levelErrors } from './levelErrors';

const upperCase = (text: string) => text.toUpperCase();

interface LevelFormProps {
  start: LevelDraft;
  place: string;
  onClose: () => void;
}

export function LevelForm({ start, place, onClose }: LevelFormProps) {
  const form = useForm({ start, errors: levelErrors, write: useSavePriceLevel(), onSaved: onClose });
  const { isDefault, isActive } = form.draft;
  return (
    <RecordForm
      form={form}
      title={start.id === undefined ? 'New price level' : 'Edit price level'}
      place={place}
      onClose={onClose}
    >
      <FormText req form={form} name="name" label="Name" placeholder="e.g. Wholesale" />
      <Pair short>
        <FormText
          form={form}
          name="code"
          label="Code"
          placeholder="WHS"
          autoCapitalize="characters"
          autoCorrect={false}
          shape={upperCase}
        />
        <FormNumber atOnce form={form} name="markup" label="Markup %" placeholder="0" />
      </Pair>
      <FormText form={form} name="description" label="Description" placeholder="Optional" />
      <FormNumber form={form} name="sortOrder" label="Sort order" keyboardType="number-pad" shape={digits} />
      <SwitchRow
        label="Default level"
        hint="Carries the product's selling price"
        value={isDefault}
        onChange={(on) => form.set({ isDefault: on })}
      />
      <SwitchRow label="Active" value={isActive} onChange={(on) => form.set({ isActive: on })} />
    </RecordForm>
  );
}
