import { View } from 'react-native';

import { DISPOSAL_REASONS, type DisposalDraft, type DisposalReason } from '@/client/inventory/expiry';
import { useRequestDisposal } from '@/client/inventory/useExpiry';
import { Button } from '@/kit/controls/Button';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { Field } from '@/kit/fields/Field';
import { NumberInput } from '@/kit/fields/NumberInput';
import { FormText } from '@/kit/form/FormText';
import { textOf } from '@/kit/form/textOf';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { decimalDigits } from '@/rules/decimalDigits';
import { unitsOf } from '@/rules/inUnits';

import { disposalErrors } from './disposalErrors';
import { lotLine } from './expiryTexts';

interface DisposeFormProps {
  start: DisposalDraft;
  /** Called with a chosen reason, whether or not it is sent. */
  onReason: (reason: DisposalReason) => void;
  onClose: () => void;
}

/** Writes off a lot, or part of it. */
export function DisposeForm({ start, onReason, onClose }: DisposeFormProps) {
  const { lot } = start;
  const form = useForm({
    start,
    errors: disposalErrors,
    write: useRequestDisposal(),
    onSaved: onClose,
  });
  const { draft, set } = form;
  const { error, input } = textOf(form, 'quantity', draft.quantity !== '');
  return (
    <RecordForm
      danger
      form={form}
      title="Dispose lot"
      place={lotLine(lot)}
      saveLabel="Send for approval"
      onClose={onClose}
    >
      <Field
        req
        label="Quantity"
        hint={lot.unit === null ? undefined : `Counted in ${unitsOf(lot.unit)}`}
        error={error}
      >
        <View style={{ flexDirection: 'row', gap: 8 }}>
          <NumberInput {...input} large placeholder="Quantity" shape={decimalDigits} style={{ flex: 1, minWidth: 0 }} />
          <Button variant="secondary" label="All" onPress={() => set({ quantity: String(lot.remaining) })} />
        </View>
      </Field>
      <Field label="Reason">
        <ChoiceGroup
          look="chips"
          options={DISPOSAL_REASONS}
          value={draft.reason}
          onChange={(reason) => {
            set({ reason });
            onReason(reason);
          }}
        />
      </Field>
      <FormText large form={form} name="notes" label="Notes" placeholder="Notes (optional)" />
    </RecordForm>
  );
}
