import { View } from 'react-native';

import type { Collection } from '@/client/customers/payments';
import { Button } from '@/kit/controls/Button';
import { FormSheet } from '@/kit/sheets/FormSheet';
import { SheetHeader } from '@/kit/sheets/SheetHeader';

import { usePrintAck, useShareAck } from './usePrintAck';

export interface PaymentSheetProps {
  visible: boolean;
  payment: Collection;
  /** Its number, as people call it. */
  name: string;
  onClose: () => void;
}

/** Prints the acknowledgement again, or shares it. */
export function AckSheet({ visible, payment: { paymentIds }, name, onClose }: PaymentSheetProps) {
  const print = usePrintAck();
  const share = useShareAck();
  const busy = print.isPending || share.isPending;
  const then = { onSuccess: onClose };
  return (
    <FormSheet visible={visible} onClose={onClose}>
      <SheetHeader title="Payment acknowledgement" subtitle={name} onClose={onClose} />
      <View style={{ gap: 10 }}>
        <Button
          full
          variant="outline"
          label="Print acknowledgement"
          loading={busy}
          onPress={() => print.mutate(paymentIds, then)}
        />
        <Button
          full
          variant="outline"
          label="Share acknowledgement PDF"
          disabled={busy}
          onPress={() => share.mutate({ ids: paymentIds, title: `Payment ${name}` }, then)}
        />
      </View>
    </FormSheet>
  );
}
