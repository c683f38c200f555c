import { useRejectAdjustment, type Rejection } from '@/client/inventory/useAdjustments';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';

const REASON_MIN = 3;

/** Asks why an adjustment is rejected. */
export function RejectionForm({ start, onClose }: { start: Rejection; onClose: () => void }) {
  const form = useForm({
    start,
    errors: ({ reviewNotes }) => (reviewNotes.trim().length < REASON_MIN ? { reviewNotes: '' } : {}),
    write: useRejectAdjustment(),
    onSaved: onClose,
  });
  return (
    <RecordForm
      danger
      form={form}
      title="Reject adjustment"
      place={start.adjustmentNo ?? ''}
      saveLabel="Reject adjustment"
      onClose={onClose}
    >
      <FormText
        multiline
        form={form}
        name="reviewNotes"
        label="Reason"
        placeholder="Why is this being rejected?"
        hint={`At least ${REASON_MIN} characters`}
        style={{ height: 84 }}
      />
    </RecordForm>
  );
}
