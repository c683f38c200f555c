import { useState } from 'react';

import { quietly, useWrite } from '@/client/cache/useWrite';
import type { OrderDetail } from '@/client/orders/orders';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { useOrderHeaderChoice, usePrinterProfile } from '@/client/settings/usePrinterProfile';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { PrintSheet } from '@/kit/sheets/PrintSheet';
import { printDeliveryOf, shareDeliveryOf } from '@/printing/printDeliveryReceipt';
import { slipPrinter } from '@/printing/transports';

interface DeliverySheetProps {
  visible: boolean;
  order: OrderDetail;
  onClose: () => void;
}

const FAILURE = 'Could not open document';

/** Prints or shares the delivery receipt, where allowed also without the shop's name. */
export function DeliverySheet({ visible, order, onClose }: DeliverySheetProps) {
  const print = useWrite(printDeliveryOf, [], quietly, FAILURE);
  const share = useWrite(shareDeliveryOf, [], quietly, FAILURE);
  const { data: profile = null } = usePrinterProfile();
  const { data: offered = false } = useOrderHeaderChoice();
  const usual = useTerminalAuth(({ user }) => user?.tenant.preferences?.document_show_header !== false);
  const [chosen, setChosen] = useState<boolean | null>(null);
  const printer = slipPrinter(profile);
  const withChoice = offered || printer !== null;
  const header = chosen ?? usual;

  const close = () => {
    setChosen(null);
    onClose();
  };
  const document = { order: { id: order.id, no: order.no }, header: withChoice ? header : undefined };
  return (
    <PrintSheet
      visible={visible}
      title="Print"
      subtitle={order.no}
      noun="delivery receipt"
      busy={print.isPending || share.isPending}
      onPrint={() => print.mutate(document, { onSuccess: close })}
      onShare={() => share.mutate(document, { onSuccess: close })}
      onClose={close}
    >
      {withChoice && (
        <SwitchRow
          label="Include business name header"
          hint={
            printer
              ? 'Prints on the thermal printer. Off leaves out the store name.'
              : 'Off prints with no store name and no “not an official receipt” notice.'
          }
          value={header}
          onChange={setChosen}
        />
      )}
    </PrintSheet>
  );
}
