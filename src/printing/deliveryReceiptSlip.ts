import type {
  DeliveryReceipt,
  DeliveryReceiptItem,
  DeliveryReceiptReturn,
  DeliveryReceiptTotal,
} from './deliveryReceipt';
import { CMD } from './escPos';
import { divider } from './receiptLines';
import { ascii, kvRight, slipBytes, two, wrapped, wrappedLines, type SlipChunk } from './slip';

interface SlipOptions {
  /** Characters per line. */
  cols: number;
  autoCut: boolean;
}

/** The delivery receipt for a receipt printer. */
export function buildDeliveryReceiptSlip(receipt: DeliveryReceipt, options: SlipOptions): Uint8Array {
  return slipBytes(deliveryReceiptSlipChunks(receipt, options), options.cols);
}

function deliveryReceiptSlipChunks(receipt: DeliveryReceipt, { cols, autoCut }: SlipOptions): SlipChunk[] {
  const { title, orderNo, items, totals, returns, authorisedBy, customerName, customerIdNumber, footerText } = receipt;
  return [
    CMD.init,
    ...(receipt.showHeader ? header(receipt, cols) : []),
    CMD.alignCenter,
    ...bold([title.toUpperCase()]),
    lines([orderNo]),
    CMD.alignLeft,
    divider(cols),
    lines(facts(receipt, cols)),
    divider(cols),
    ...items.map((item) => lines(itemLines(item, cols))),
    divider(cols),
    ...totals.flatMap((total) => totalLines(total, cols)),
    ...(returns.length > 0 ? returnsBlock(receipt, cols) : []),
    CMD.alignCenter,
    lines(['', '', SIGN_HERE, 'Authorised by', ...wrapped(authorisedBy, cols)]),
    lines(['', '', SIGN_HERE, 'Received by (customer)', ...wrapped(customerName, cols)]),
    lines(customerIdNumber ? wrapped(`ID No: ${customerIdNumber}`, cols) : []),
    lines(footerText ? ['', ...wrappedLines(footerText, cols)] : []),
    CMD.alignLeft,
    '\n\n\n',
    ...(autoCut ? [CMD.cut] : []),
  ];
}

const SIGN_HERE = '_'.repeat(24);

function lines(texts: readonly string[]): string {
  return texts.map((text) => `${ascii(text)}\n`).join('');
}

function bold(texts: readonly string[]): SlipChunk[] {
  return [CMD.boldOn, lines(texts), CMD.boldOff];
}

function setIn(texts: readonly string[]): string[] {
  return texts.map((text) => `  ${text}`);
}

function header({ headerName, headerContact, headerExtras }: DeliveryReceipt, cols: number): SlipChunk[] {
  const below = [headerExtras.tagline, headerContact, headerExtras.registry];
  return [
    CMD.alignCenter,
    ...bold(wrapped(headerName, cols)),
    lines(below.flatMap((text) => wrapped(text, cols))),
    CMD.alignLeft,
    divider(cols),
  ];
}

function facts(receipt: DeliveryReceipt, cols: number): string[] {
  const known: [string, string][] = [
    ['Date', receipt.orderDate],
    ['Customer', receipt.customerName],
    ['Address', receipt.deliveryAddress],
    ['Contact', receipt.contactNumber],
    ['Payment', receipt.paymentStatus],
    ['Method', receipt.paymentMethod],
    ['Ref', receipt.paymentReference],
  ];
  return known.flatMap(([key, value]) => (value === '' ? [] : kvRight(key, value, cols)));
}

function itemLines({ name, qty, price, gross, disc, total, subLine }: DeliveryReceiptItem, cols: number): string[] {
  return [
    ...wrapped(name, cols),
    ...setIn(two(`${trimmed(qty)} x ${price}`, gross || total, cols - 2)),
    ...(gross === '' ? [] : setIn(two('Discount', disc, cols - 2))),
    ...setIn(wrappedLines(subLine, cols - 2)),
  ];
}

/** "2.00 pcs" as "2 pcs". */
function trimmed(quantity: string): string {
  return quantity.replace(/^[\d.]+/, (number) => String(Number(number)));
}

function totalLines({ label, value, style }: DeliveryReceiptTotal, cols: number): SlipChunk[] {
  if (style === 'grand') return ['\n', ...bold(two(label.toUpperCase(), value, cols))];
  const fits = label.length + 1 + value.length <= cols;
  return [lines(two(fits ? label : label.replace(/ *\([^)]*\)$/, ''), value, cols))];
}

function returnsBlock({ returns, returnsTotal, netAfterReturns }: DeliveryReceipt, cols: number): SlipChunk[] {
  return [
    divider(cols),
    lines(['RETURNS', ...returns.flatMap((returned) => returnLines(returned, cols))]),
    lines(two('Returns total', returnsTotal, cols)),
    ...bold(two('Net after returns', netAfterReturns, cols)),
  ];
}

function returnLines({ returnNo, value, meta, items }: DeliveryReceiptReturn, cols: number): string[] {
  return [
    ...two(returnNo, value, cols),
    ...setIn(wrapped(meta, cols - 2)),
    ...items.flatMap((item) => setIn(two(trimmed(item.text), item.value, cols - 2))),
  ];
}
