import type { ReactNode } from 'react';
import { View } from 'react-native';

import type { ReceiptDetail } from '@/client/inventory/goodsReceipts';
import { DocumentHead } from '@/kit/detail/DocumentHead';
import { StepTrack, type TrackStep } from '@/kit/detail/StepTrack';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { receiptDocName } from '@/rules/activeMode';
import { fmt } from '@/rules/fmt';
import { statusPill } from '@/screens/inventory/receiving/receiptTexts';
import { useGoBack } from '@/shell/back/useGoBack';

export function ReceiptHead({ receipt, actions }: { receipt: ReceiptDetail; actions: ReactNode }) {
  const goBack = useGoBack('/online/receiving');
  const warning = useThemeColor('color-warning-soft');
  const { receiptNo, status, createdBy, createdAt } = receipt;
  const created = ['Created', createdBy && `by ${createdBy}`, '·', fmt.dateTime(createdAt) || '—'];
  return (
    <DocumentHead
      no={receiptNo ?? 'Receipt'}
      badges={[statusPill(status)]}
      about={created.filter(Boolean).join(' ')}
      backTo={`${receiptDocName('Title')}s`}
      onBack={goBack}
      actions={actions}
    >
      {status === 'draft' && (
        <View style={{ paddingVertical: 10, paddingHorizontal: 12, borderRadius: 10, backgroundColor: warning }}>
          <Text size={12.5} color="color-warning">
            <Text size={12.5} weight="bold" color="color-warning">
              Draft.
            </Text>
            {' Stock levels update only after the receipt is confirmed.'}
          </Text>
        </View>
      )}
      <StepTrack steps={stepsOf(receipt)} />
    </DocumentHead>
  );
}

function stepsOf({ status, createdAt, confirmedAt }: ReceiptDetail): TrackStep[] {
  const drafted = { label: 'Drafted', meta: fmt.dateShort(createdAt) || '—', done: true };
  const received = { label: 'Received into stock' };
  if (status === 'cancelled') return [drafted];
  if (status === 'draft') return [drafted, { ...received, meta: 'Awaiting confirmation', done: false, current: true }];
  return [drafted, { ...received, meta: fmt.dateShort(confirmedAt) || '—', done: true }];
}
