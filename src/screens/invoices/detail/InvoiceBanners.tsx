import { dueText, isOverdue } from '@/client/orders/invoiceRules';
import type { InvoiceDetail } from '@/client/orders/invoices';
import { Note } from '@/kit/display/Note';
import { Text } from '@/kit/Text';
import { fmt, peso } from '@/rules/fmt';

/** What people should know before they do anything else with the invoice. */
export function InvoiceBanners({ invoice, today }: { invoice: InvoiceDetail; today: string }) {
  const { status, amountDue } = invoice;
  return (
    <>
      {status === 'void' && <Note tone="danger" text="This invoice was voided. Its receivable has been reversed." />}
      {isOverdue(invoice, today) && (
        <Note tone="danger" text={`${dueText(invoice, today)} — ${peso(amountDue)} still due.`} />
      )}
      <WaitingVoid invoice={invoice} />
    </>
  );
}

type AskedVoid = Pick<InvoiceDetail, 'voidStatus' | 'voidReason' | 'voidRequestedAt'>;

/** Says that a request to void the invoice is waiting for a decision. */
export function WaitingVoid({ invoice }: { invoice: AskedVoid | null }) {
  if (invoice?.voidStatus !== 'pending') return null;
  const { voidReason, voidRequestedAt } = invoice;
  const asked = voidRequestedAt && ` · Requested ${fmt.dateTime(voidRequestedAt)}`;
  return (
    <Note
      text={
        <>
          <Text size={12.5} weight="bold" color="color-warning">
            Void pending approval
          </Text>
          {`${voidReason ? ` — ${voidReason}` : ''}${asked ?? ''}`}
        </>
      }
    />
  );
}
