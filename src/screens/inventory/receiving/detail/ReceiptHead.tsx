import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import type { ReactNode } from 'react';
import { View } from 'react-native';

import type { ReceiptDetail } from '@/client/inventory/goodsReceipts';
import { Card } from '@/kit/Card';
import { Figure } from '@/kit/Figure';
import { ActionButton } from '@/kit/controls/ActionButton';
import { StepTrack, type TrackStep } from '@/kit/detail/StepTrack';
import { Pill } from '@/kit/display/Pill';
import { useShellLayout } from '@/kit/shellLayout';
import { Text } from '@/kit/Text';
import { useThemeColor } from '@/kit/theme/tokens';
import { receiptDocName } from '@/rules/activeMode';
import { fmt } from '@/rules/fmt';
import { useGoBack } from '@/shell/useGoBack';

import { statusPill } from '@/screens/inventory/receiving/receiptTexts';

export function ReceiptHead({ receipt, actions }: { receipt: ReceiptDetail; actions: ReactNode }) {
  const { tablet } = useShellLayout();
  const goBack = useGoBack('/online/receiving');
  const warning = useThemeColor('color-warning-soft');
  const { receiptNo, status, createdBy, createdAt } = receipt;
  const created = ['Created', createdBy && `by ${createdBy}`, '·', fmt.dateTime(createdAt) || '—'];
  return (
    <Card style={{ gap: 14, padding: 14 }}>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
        {tablet && (
          <ActionButton iconOnly icon={ChevronLeft} label={`Back to ${receiptDocName('Title')}s`} onPress={goBack} />
        )}
        <View style={{ flex: 1, gap: 3 }}>
          <View style={{ flexDirection: 'row', alignItems: 'center', gap: 8 }}>
            <Figure selectable size={16} weight="bold" accessibilityRole={tablet ? 'header' : undefined}>
              {receiptNo ?? 'Receipt'}
            </Figure>
            <Pill {...statusPill(status)} />
          </View>
          <Text size={12} color="color-text-muted">
            {created.filter(Boolean).join(' ')}
          </Text>
        </View>
        {actions}
      </View>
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
    </Card>
  );
}

function stepsOf({ status, createdAt, confirmedAt }: ReceiptDetail): TrackStep[] {
  const drafted = { label: 'Drafted', meta: fmt.dateShort(createdAt) || '—', done: true };
  const received = { label: 'Received into stock' };
  if (status === 'cancelled') return [drafted];
  if (status === 'draft') return [drafted, { ...received, meta: 'Awaiting confirmation', done: false, current: true }];
  return [drafted, { ...received, meta: fmt.dateShort(confirmedAt) || '—', done: true }];
}
