import type { Ref } from 'react';
import { View } from 'react-native';

import type { PaymentResult } from '@/client/customers/payments';
import { useOffline } from '@/client/http/useOffline';
import { Button } from '@/kit/controls/Button';
import { DoneBody } from '@/kit/display/DoneBody';
import { Text } from '@/kit/Text';
import { peso } from '@/rules/fmt';
import { usePrintAck } from '@/screens/customers/payments/usePrintAck';
import { useSees } from '@/shell/menu/useSees';

/** In pesos. */
export interface Recorded extends PaymentResult {
  /** Null if it isn't known. */
  amount: number | null;
  change: number;
}

export function PaymentRecorded({ said, recorded }: { said: Ref<View>; recorded: Recorded }) {
  const { amount, change, paymentNo } = recorded;
  const mayPrint = useSees()('payments');
  return (
    <>
      <DoneBody
        said={said}
        title="Payment recorded"
        sub={paymentNo ?? ''}
        change={change}
        rows={amount === null ? [] : [{ label: 'Amount', value: peso(amount), big: true }]}
      />
      {mayPrint && (
        <Text size={13} color="color-text-muted" style={{ textAlign: 'center' }}>
          Print a receipt for the customer, or close to finish.
        </Text>
      )}
    </>
  );
}

export function RecordedActions({ ids, onDone }: { ids: readonly string[]; onDone: () => void }) {
  const offline = useOffline();
  const print = usePrintAck();
  const mayPrint = useSees()('payments');
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 10 }}>
      <Button variant="secondary" label="Done" onPress={onDone} style={{ flexGrow: 1 }} />
      {mayPrint && (
        <Button
          label="Print Acknowledgement"
          loading={print.isPending}
          disabled={ids.length === 0 || offline}
          onPress={() => print.mutate(ids)}
          style={{ flexGrow: 2 }}
        />
      )}
    </View>
  );
}
