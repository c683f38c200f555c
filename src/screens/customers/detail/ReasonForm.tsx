import type { UseMutationResult } from '@tanstack/react-query';

import type { ReasonDraft } from '@/client/customers/ReasonDraft';
import { FormNumber } from '@/kit/form/FormNumber';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';

import { reasonErrors, type ReasonRules } from './reasonErrors';

interface ReasonFormProps {
  start: ReasonDraft;
  title: string;
  /** Shown below the title. */
  about: string;
  amount?: { label: string; hint: string; kind: ReasonRules['amount'] };
  reasonLabel?: string;
  minReason?: number;
  confirmLabel: string;
  danger?: boolean;
  secret?: boolean;
  write: Pick<UseMutationResult<unknown, Error, ReasonDraft>, 'mutateAsync' | 'isPending'>;
  onClose: () => void;
  /** Called instead of just closing. */
  onDone?: () => void;
}

/** Asks for a reason, and for an amount where one is needed, before an account is changed by hand. */
export function ReasonForm(props: ReasonFormProps) {
  const {
    start,
    title,
    about,
    amount,
    reasonLabel = 'Reason',
    minReason = 3,
    confirmLabel,
    danger,
    write,
    onClose,
  } = props;
  const form = useForm({
    start,
    secret: props.secret,
    errors: (draft) => reasonErrors(draft, { amount: amount?.kind, minReason }),
    write,
    onSaved: props.onDone ?? onClose,
  });
  return (
    <RecordForm danger={danger} form={form} title={title} place={about} saveLabel={confirmLabel} onClose={onClose}>
      {amount && (
        <FormNumber
          req
          form={form}
          name="amount"
          label={amount.label}
          hint={amount.hint}
          placeholder="0"
          // Android's decimal keypad has no minus sign.
          keyboardType="numeric"
        />
      )}
      <FormText req form={form} name="reason" label={reasonLabel} hint={`At least ${minReason} characters`} />
    </RecordForm>
  );
}
