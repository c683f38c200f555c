import type { BranchDraft } from '@/client/admin/branches';
import { useSaveBranch } from '@/client/admin/useReferenceData';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Pair } from '@/kit/fields/Pair';
import { FormEmail } from '@/kit/form/FormEmail';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';

import { branchErrors } from './branchErrors';

const upperCase = (text: string) => text.toUpperCase();

interface BranchFormProps {
  start: BranchDraft;
  place: string;
  onClose: () => void;
}

export function BranchForm({ start, place, onClose }: BranchFormProps) {
  const form = useForm({ start, errors: branchErrors, write: useSaveBranch(), onSaved: onClose });
  const { email, isMain, isActive } = form.draft;
  return (
    <RecordForm
      form={form}
      title={start.id === undefined ? 'New branch' : 'Edit branch'}
      place={place}
      onClose={onClose}
    >
      <FormText req form={form} name="name" label="Name" placeholder="e.g. Davao Branch" maxLength={120} />
      <Pair short>
        <FormText
          form={form}
          name="code"
          label="Code"
          placeholder="DVO"
          autoCapitalize="characters"
          autoCorrect={false}
          maxLength={20}
          shape={upperCase}
        />
        <FormText form={form} name="phone" label="Phone" keyboardType="phone-pad" maxLength={30} />
      </Pair>
      <FormEmail atOnce={email !== ''} form={form} name="email" label="Email" maxLength={120} />
      <FormText form={form} name="line1" label="Address line 1" maxLength={255} />
      <FormText form={form} name="line2" label="Address line 2" maxLength={255} />
      <Pair short>
        <FormText form={form} name="city" label="City" maxLength={100} />
        <FormText form={form} name="state" label="State / Province" maxLength={100} />
      </Pair>
      <Pair short>
        <FormText form={form} name="postal" label="Postal code" maxLength={20} />
        <FormText form={form} name="country" label="Country" maxLength={64} />
      </Pair>
      <FormText form={form} name="doh" label="DOH certificate no." maxLength={80} />
      <Pair short>
        <FormText form={form} name="region" label="Health region" maxLength={50} />
        <FormText form={form} name="phic" label="PHIC accreditation" maxLength={80} />
      </Pair>
      <SwitchRow
        label="Main branch"
        hint="Only one branch can be the main branch"
        value={isMain}
        onChange={(on) => form.set({ isMain: on })}
      />
      <SwitchRow label="Active" value={isActive} onChange={(on) => form.set({ isActive: on })} />
    </RecordForm>
  );
}
