import type { MethodDraft } from '@/client/admin/paymentMethods';
import { useSavePaymentMethod } from '@/client/admin/useReferenceData';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { FormNumber } from '@/kit/form/FormNumber';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { digits } from '@/rules/digits';

import { TYPE_CHOICES } from './methodTypes';

interface MethodFormProps {
  start: MethodDraft;
  place: string;
  onClose: () => void;
}

export function MethodForm({ start, place, onClose }: MethodFormProps) {
  const form = useForm({ start, errors: methodErrors, write: useSavePaymentMethod(), onSaved: onClose });
  const { type, isActive, isSystem } = form.draft;
  return (
    <RecordForm
      form={form}
      title={start.id === undefined ? 'New payment method' : 'Edit payment method'}
      place={place}
      onClose={onClose}
    >
      <FormText req form={form} name="name" label="Name" placeholder="e.g. GCash" />
      <ChoiceGroup
        label="Type"
        look="chips"
        // The drawer's count relies on the type of the shop's own cash.
        options={isSystem ? TYPE_CHOICES.filter(({ value }) => value === type) : TYPE_CHOICES}
        value={type}
        onChange={(chosen) => form.set({ type: chosen })}
      />
      <FormNumber form={form} name="sortOrder" label="Sort order" keyboardType="number-pad" shape={digits} />
      <SwitchRow label="Active" value={isActive} onChange={(on) => form.set({ isActive: on })} />
    </RecordForm>
  );
}

function methodErrors({ name }: MethodDraft) {
  return { name: name.trim() === '' ? '' : undefined };
}
