import { getOfflineStack } from '@/client/register/offlineStack';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { readPrinterProfile, type PrinterProfile } from '@/client/settings/printerProfile';

import { deliveryReceiptModel, type DeliveryReceipt } from './deliveryReceipt';
import { renderDeliveryReceipt } from './deliveryReceiptHtml';
import { buildDeliveryReceiptSlip } from './deliveryReceiptSlip';
import { printHtml, shareHtmlAsPdf } from './printHtml';
import { colsFor, slipPrinter, transportFor } from './transports';

interface DeliveryPrint {
  order: { id: string; no: string };
  /** Without a choice, as the workspace prefers. */
  header?: boolean;
}

/** Prints an order's delivery receipt on the printer that this device has now. */
export async function printDeliveryOf({ order, header }: DeliveryPrint): Promise<void> {
  const { user } = useTerminalAuth.getState();
  const [receipt, { store }] = await Promise.all([deliveryReceiptModel(order.id, user, { header }), getOfflineStack()]);
  await printDeliveryReceipt(await readPrinterProfile(store), receipt);
}

export async function shareDeliveryOf({ order, header }: DeliveryPrint): Promise<void> {
  const receipt = await deliveryReceiptModel(order.id, useTerminalAuth.getState().user, { header });
  await shareHtmlAsPdf(renderDeliveryReceipt(receipt), `Delivery receipt ${order.no}`);
}

/** On the receipt printer, whatever else it is set up to print; without one, as a full page in the print dialog. */
export async function printDeliveryReceipt(profile: PrinterProfile | null, receipt: DeliveryReceipt): Promise<void> {
  const printer = slipPrinter(profile);
  const options = { cols: colsFor(profile?.paperWidth ?? '58mm'), autoCut: profile?.autoCut ?? true };
  if (printer) await transportFor(printer).send(buildDeliveryReceiptSlip(receipt, options));
  else await printHtml(renderDeliveryReceipt(receipt));
}
