import { CREDIT_REASONS, type CreditNoteDraft } from '@/client/customers/creditNotes';
import { useIssueCreditNote } from '@/client/customers/useCreditNotes';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { Field } from '@/kit/fields/Field';
import { FormMoney } from '@/kit/form/FormMoney';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { docNoun } from '@/rules/activeMode';

import { issueErrors } from './issueErrors';

interface IssueFormProps {
  customerId: string;
  start: CreditNoteDraft;
  /** Called with a chosen reason, whether or not the note is issued. */
  onReason: (reason: string) => void;
  onClose: () => void;
}

/** Gives the customer credit for later purchases. */
export function IssueForm({ customerId, start, onReason, onClose }: IssueFormProps) {
  const form = useForm({ start, errors: issueErrors, write: useIssueCreditNote(customerId), onSaved: onClose });
  return (
    <RecordForm
      form={form}
      title="Issue credit note"
      place={`Credit that an ${docNoun()} can be paid with`}
      saveLabel="Issue credit"
      onClose={onClose}
    >
      <FormMoney req form={form} name="amount" label="Amount" />
      <Field label="Reason">
        <ChoiceGroup
          look="chips"
          options={CREDIT_REASONS}
          value={form.draft.reason}
          onChange={(reason) => {
            form.set({ reason });
            onReason(reason);
          }}
        />
      </Field>
      <FormText form={form} name="notes" label="Notes" placeholder="Notes (optional)" />
    </RecordForm>
  );
}
