import { quietly, useWrite } from '@/client/cache/useWrite';
import type { InvoiceDetail } from '@/client/orders/invoices';
import { Button } from '@/kit/controls/Button';
import { FormSheet } from '@/kit/sheets/FormSheet';
import { SheetHeader } from '@/kit/sheets/SheetHeader';
import { printInvoice, type InvoicePrint } from '@/printing/printInvoice';

const CHOICES: readonly ({ label: string } & Omit<InvoicePrint, 'invoice'>)[] = [
  { label: 'Invoice · with header', delivery: false, header: true, share: false },
  { label: 'Invoice · no header', delivery: false, header: false, share: false },
  { label: 'Delivery receipt', delivery: true, header: true, share: false },
  { label: 'Share invoice PDF', delivery: false, header: true, share: true },
  { label: 'Share delivery receipt PDF', delivery: true, header: true, share: true },
];

interface InvoicePrintSheetProps {
  visible: boolean;
  /** Its number. */
  no: string;
  read: () => Promise<InvoiceDetail>;
  onClose: () => void;
}

/** Prints or shares an invoice, or the delivery receipt for its goods. */
export function InvoicePrintSheet({ visible, no, read, onClose }: InvoicePrintSheetProps) {
  const print = useWrite(
    async (choice: (typeof CHOICES)[number]) => printInvoice({ ...choice, invoice: await read() }),
    [],
    quietly,
    'Could not open document',
  );
  return (
    <FormSheet visible={visible} onClose={onClose}>
      <SheetHeader title="Print" subtitle={no} onClose={onClose} />
      {CHOICES.map((choice) => (
        <Button
          key={choice.label}
          full
          variant="outline"
          label={choice.label}
          loading={print.isPending && print.variables === choice}
          disabled={print.isPending}
          onPress={() => print.mutate(choice, { onSuccess: onClose })}
          style={{ marginBottom: 10 }}
        />
      ))}
    </FormSheet>
  );
}
