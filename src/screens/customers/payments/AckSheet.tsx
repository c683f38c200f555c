import type { Collection } from '@/client/customers/payments';
import { PrintSheet } from '@/kit/sheets/PrintSheet';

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
  const then = { onSuccess: onClose };
  return (
    <PrintSheet
      visible={visible}
      title="Payment acknowledgement"
      subtitle={name}
      noun="acknowledgement"
      busy={print.isPending || share.isPending}
      onPrint={() => print.mutate(paymentIds, then)}
      onShare={() => share.mutate({ ids: paymentIds, title: `Payment ${name}` }, then)}
      onClose={onClose}
    />
  );
}
