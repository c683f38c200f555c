import { quietly, useWrite } from '@/client/cache/useWrite';
import type { CustomerAccount } from '@/client/customers/customers';
import { PrintSheet } from '@/kit/sheets/PrintSheet';
import { printStatementOf, shareStatementOf } from '@/printing/printStatement';

const FAILURE = 'Could not make the statement';

interface StatementSheetProps {
  visible: boolean;
  customer: CustomerAccount;
  onClose: () => void;
}

/** Prints or shares the whole account, whatever period shows on the screen. */
export function StatementSheet({ visible, customer, onClose }: StatementSheetProps) {
  const print = useWrite(printStatementOf, [], quietly, FAILURE);
  const share = useWrite(shareStatementOf, [], quietly, FAILURE);
  const then = { onSuccess: onClose };
  return (
    <PrintSheet
      visible={visible}
      title="Statement of account"
      subtitle={customer.name}
      noun="statement"
      busy={print.isPending || share.isPending}
      onPrint={() => print.mutate(customer, then)}
      onShare={() => share.mutate(customer, then)}
      onClose={onClose}
    />
  );
}
