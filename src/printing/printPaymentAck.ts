import { fetchPaymentAck, type PaymentAck } from '@/client/customers/paymentAck';
import { getOfflineStack } from '@/client/register/offlineStack';
import { readPrinterProfile, type PrinterProfile } from '@/client/settings/printerProfile';

import { paymentAckHtml } from './paymentAckHtml';
import { buildPaymentAckSlip, paymentAckSlipHtml } from './paymentAckSlip';
import { printHtml, shareHtmlAsPdf } from './printHtml';
import { colsFor, slipPrinter, transportFor } from './transports';

/** Prints the acknowledgement of payments on the printer that this device has now. */
export async function printAckOf(paymentIds: readonly string[]): Promise<void> {
  const [ack, { store }] = await Promise.all([fetchPaymentAck(paymentIds), getOfflineStack()]);
  await printPaymentAck(await readPrinterProfile(store), ack);
}

export async function shareAckOf(paymentIds: readonly string[], title: string): Promise<void> {
  await shareHtmlAsPdf(paymentAckHtml(await fetchPaymentAck(paymentIds)), title);
}

/** On the receipt printer, whatever else it is set up to print; without one, in the print dialog. */
export async function printPaymentAck(profile: PrinterProfile | null, ack: PaymentAck): Promise<void> {
  const printer = slipPrinter(profile);
  const cols = colsFor(profile?.paperWidth ?? '58mm');
  if (printer) await transportFor(printer).send(buildPaymentAckSlip(ack, { cols, autoCut: printer.autoCut }));
  else await printHtml(paymentAckSlipHtml(ack, cols));
}
