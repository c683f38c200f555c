import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import type { ReactNode } from 'react';
import { View } from 'react-native';

import { traceStatus } from '@/client/inventory/distributionSummary';
import type { BatchTraceModel } from '@/client/inventory/distributionTrace';
import { Card } from '@/kit/Card';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Pill } from '@/kit/display/Pill';
import { Figure } from '@/kit/Figure';
import { useShellLayout } from '@/kit/shellLayout';
import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { counted, fmt } from '@/rules/fmt';
import { useGoBack } from '@/shell/back/useGoBack';

import { lotTitle } from './lotTexts';

interface TraceHeadProps {
  trace: BatchTraceModel;
  unit: string;
  recipients: number;
  actions: ReactNode;
  onCallList: () => void;
}

export function TraceHead({ trace, unit, recipients, actions, onCallList }: TraceHeadProps) {
  const { tablet } = useShellLayout();
  const colors = useThemeColors();
  const goBack = useGoBack('/online/distribution');
  const { lot, sub, recalled } = trace;
  return (
    <Card style={{ gap: 12, padding: 14 }}>
      {/* On a small tablet, the actions stand below. */}
      <View
        style={{
          flexDirection: 'row',
          flexWrap: 'wrap',
          alignItems: 'flex-start',
          justifyContent: 'flex-end',
          gap: 12,
        }}
      >
        {tablet && <ActionButton iconOnly icon={ChevronLeft} label="Back to Distribution" onPress={goBack} />}
        <View style={{ flex: 1, minWidth: 200, gap: 6 }}>
          <Text size={16} weight="bold" accessibilityRole={tablet ? 'header' : undefined}>
            {lotTitle(trace)}
          </Text>
          <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 6 }}>
            {lot !== null && (
              <View
                style={{
                  maxWidth: '100%',
                  paddingHorizontal: 8,
                  paddingVertical: 2,
                  borderRadius: 999,
                  backgroundColor: colors['color-surface-muted'],
                }}
              >
                <Figure selectable size={11} weight="semibold" color="color-text-muted" style={{ flexShrink: 1 }}>
                  {lot}
                </Figure>
              </View>
            )}
            <Pill {...traceStatus(trace, unit)} />
          </View>
          {sub !== null && (
            <Text size={12} color="color-text-muted">
              {sub}
            </Text>
          )}
        </View>
        {actions}
      </View>
      {recalled && <RecallBanner trace={trace} recipients={recipients} onCallList={onCallList} />}
    </Card>
  );
}

function RecallBanner({ trace, recipients, onCallList }: Pick<TraceHeadProps, 'trace' | 'recipients' | 'onCallList'>) {
  const colors = useThemeColors();
  const { recalledAt, recallNotes } = trace;
  const recalled = ['Recalled', fmt.dateShort(recalledAt)].filter(Boolean).join(' ');
  return (
    <View
      style={{
        flexDirection: 'row',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: 10,
        paddingVertical: 10,
        paddingHorizontal: 12,
        borderRadius: 10,
        backgroundColor: colors['color-danger-soft'],
      }}
    >
      <View accessibilityRole="alert" style={{ flex: 1, minWidth: 200, gap: 2 }}>
        <Text size={13} weight="bold" color="color-danger">
          {`${recalled} — ${counted(recipients, 'recipient')} to notify`}
        </Text>
        {recallNotes !== null && (
          <Text size={12.5} color="color-danger">
            {recallNotes}
          </Text>
        )}
      </View>
      <Tappable accessibilityLabel="Open call list" hitSlop={12} onPress={onCallList}>
        <Text size={13} weight="bold" color="color-danger">
          Open call list ›
        </Text>
      </Tappable>
    </View>
  );
}
