import { useVoidPayment } from '@/client/customers/usePayments';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { Text } from '@/kit/Text';
import { docNoun } from '@/rules/activeMode';
import { peso } from '@/rules/fmt';

import type { PaymentSheetProps } from './AckSheet';

const REASON_MIN = 3;
const START = { reason: '' };

interface VoidPaymentSheetProps extends PaymentSheetProps {
  onVoided: () => void;
}

/** Asks why a payment is taken back. */
export function VoidPaymentSheet({ visible, onClose, ...payment }: VoidPaymentSheetProps) {
  return (
    <RecordSheet name="void" start={visible ? START : null} onChange={onClose}>
      {(_, close) => <VoidForm {...payment} onClose={close} />}
    </RecordSheet>
  );
}

function VoidForm({ payment, name, onClose, onVoided }: Omit<VoidPaymentSheetProps, 'visible'>) {
  const { paymentIds, total, customer } = payment;
  const form = useForm({
    start: START,
    // After a lock, the payment is no longer open.
    secret: true,
    errors: ({ reason }) => (reason.trim().length < REASON_MIN ? { reason: '' } : {}),
    write: useVoidPayment(paymentIds[0] ?? '', name),
    onSaved: onVoided,
  });
  return (
    <RecordForm
      danger
      form={form}
      title="Void payment"
      place={`${name} · ${peso(total)}`}
      saveLabel="Void payment"
      onClose={onClose}
    >
      <Text size={13} color="color-text-muted">
        {`The ${docNoun()}s it paid reopen and ${customer ?? 'the customer'}’s balance goes back up by ${peso(total)}. The ledger keeps both entries.`}
      </Text>
      <FormText
        req
        form={form}
        name="reason"
        label="Reason"
        placeholder="Reason (e.g. bounced check)"
        hint={`At least ${REASON_MIN} characters`}
      />
    </RecordForm>
  );
}
