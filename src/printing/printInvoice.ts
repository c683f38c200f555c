import type { InvoiceDetail } from '@/client/orders/invoices';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';

import { onlineInvoiceHtml, type InvoiceChoice } from './invoiceHtml';
import { printHtml, shareHtmlAsPdf } from './printHtml';

export interface InvoicePrint extends InvoiceChoice {
  invoice: InvoiceDetail;
  /** As a PDF. */
  share: boolean;
}

export async function printInvoice({ invoice, share, ...choice }: InvoicePrint): Promise<void> {
  const tenant = useTerminalAuth.getState().user?.tenant ?? { name: '' };
  const document = onlineInvoiceHtml(invoice, tenant, choice);
  const name = choice.delivery ? 'Delivery receipt' : 'Invoice';
  await (share ? shareHtmlAsPdf(document, `${name} ${invoice.invoiceNo ?? ''}`.trim()) : printHtml(document));
}
