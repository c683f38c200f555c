import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';

import { qtyIn, type BatchSummary } from '@/client/inventory/distributionSummary';
import type { BatchTraceModel } from '@/client/inventory/distributionTrace';
import { useRecallBatch } from '@/client/inventory/useDistribution';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { FormSheet } from '@/kit/sheets/FormSheet';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { counted } from '@/rules/fmt';

const RECALL_MIN = 10;
const START = { reason: '' };

interface RecallFormProps {
  id: string;
  trace: BatchTraceModel;
  summary: BatchSummary;
  unit: string;
  onClose: () => void;
}

/** Asks why a lot is recalled, which can't be undone. */
export function RecallSheet({ visible, ...form }: RecallFormProps & { visible: boolean }) {
  return (
    <FormSheet visible={visible} onClose={form.onClose} maxHeight="90%">
      {visible && <RecallForm {...form} />}
    </FormSheet>
  );
}

function RecallForm({ id, trace, summary, unit, onClose }: RecallFormProps) {
  const danger = useThemeColor('color-danger');
  const { product, lot, records } = trace;
  const form = useForm({
    start: START,
    // The typed reason is still there when the sheet opens again.
    keptAs: `recall ${id}`,
    errors: ({ reason }) => (reason.trim().length < RECALL_MIN ? { reason: '' } : {}),
    write: useRecallBatch(id),
    onSaved: onClose,
  });
  const typed = form.draft.reason.trim().length;
  const enough = typed >= RECALL_MIN;
  const rest = summary.remaining > 0 ? ` The remaining ${qtyIn(summary.remaining, unit)} stay on hand.` : '';
  return (
    <RecordForm
      danger
      form={form}
      title={`Recall lot ${lot ?? ''}?`}
      place={product}
      saveLabel="Confirm recall"
      onClose={onClose}
    >
      <View style={{ flexDirection: 'row', gap: 10 }}>
        <TriangleAlert size={20} color={danger} />
        <Text size={13} style={{ flex: 1 }}>
          {`All ${counted(records.length, 'distribution')} of `}
          <Text size={13} weight="bold">
            {product}
          </Text>
          {` from this batch are flagged as recalled, and ${counted(summary.recipients.length, 'recipient')} appear on the call list.${rest}`}
        </Text>
      </View>
      <View style={{ gap: 5 }}>
        <FormText
          req
          multiline
          form={form}
          name="reason"
          label="Recall reason"
          style={{ minHeight: 76 }}
          placeholder={`e.g. Supplier advisory — dissolution failure on lot ${lot ?? ''}`}
        />
        <Text size={11.5} color={enough ? 'color-success' : 'color-text-subtle'}>
          {enough ? 'Saved to the recall log and the FDA report.' : `${typed} / ${RECALL_MIN} characters minimum`}
        </Text>
      </View>
    </RecordForm>
  );
}
