import { View } from 'react-native';

import type { OrderReason, useOrderActions } from '@/client/orders/useOrders';
import { LengthHint } from '@/kit/fields/LengthHint';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { docNoun } from '@/rules/activeMode';

const MIN = 5;
const MAX = 500;
/** An invoice is only voided once somebody else approves. */
const VOID = { order: 'Void order', invoice: 'Request void' };

interface ReasonSheetProps {
  start: OrderReason | null;
  onChange: (start: OrderReason | null) => void;
  actions: Pick<ReturnType<typeof useOrderActions>, 'voidOrder' | 'rejectReturn'>;
}

/** Asks for a reason, before an order is voided or a return rejected. */
export function ReasonSheet({ start, onChange, actions }: ReasonSheetProps) {
  return (
    <RecordSheet name="reason" start={start} onChange={onChange}>
      {(asked, close) => <ReasonForm start={asked} actions={actions} onClose={close} />}
    </RecordSheet>
  );
}

interface ReasonFormProps extends Pick<ReasonSheetProps, 'actions'> {
  start: OrderReason;
  onClose: () => void;
}

function ReasonForm({ start, actions, onClose }: ReasonFormProps) {
  const voids = start.returnId === '';
  const form = useForm<OrderReason, void>({
    start,
    errors: ({ reason }) => (reason.trim().length < MIN ? { reason: '' } : {}),
    write: voids ? actions.voidOrder : actions.rejectReturn,
    onSaved: onClose,
  });
  const title = voids ? VOID[docNoun()] : 'Reject return';
  return (
    <RecordForm danger form={form} title={title} place={start.about} saveLabel={title} onClose={onClose}>
      <View style={{ gap: 5 }}>
        <FormText
          autoFocus
          multiline
          form={form}
          name="reason"
          label={voids ? `Reason for voiding this ${docNoun()}` : 'Reason for rejecting'}
          placeholder="Required"
          maxLength={MAX}
          style={{ height: 84 }}
        />
        <LengthHint typed={form.draft.reason.trim().length} min={MIN} max={MAX} />
      </View>
    </RecordForm>
  );
}
