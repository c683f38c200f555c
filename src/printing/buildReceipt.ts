import { formatDayKey } from '@/rules/displayPrefs';

import { CMD, joinChunks, type PrintChunk } from './escPos';
import { dayOf, deviceTime } from './deviceTime';
import { qtyText } from './documentText';
import { readReceipt, type Receipt, type ReceiptLine, type ReceiptSale } from './readReceipt';
import { amount, discountLabel, divider, lines, twoCol, wrap, wrapName } from './receiptLines';

interface ReceiptOptions {
  /** Characters per line. */
  cols?: number;
  autoCut?: boolean;
  openDrawer?: boolean;
  showHeader?: boolean;
  companyName?: string;
  /** Where the shop is, and how it is reached. */
  contact?: readonly string[];
  tagline?: string;
  footerText?: string;
}

/** The slip of a register sale for a receipt printer. */
export function buildReceipt(
  sale: ReceiptSale,
  branchName: string | null,
  cashierName: string | null,
  options: ReceiptOptions = {},
): Uint8Array {
  const { cols = 32, autoCut = true, openDrawer = false, showHeader = true } = options;
  const { companyName = 'QUORVEL POS', contact = [], tagline = '', footerText = '' } = options;
  const receipt = readReceipt(sale);
  return joinChunks([
    CMD.init,
    ...(showHeader ? header(companyName, branchName ?? '', contact, cols) : []),
    ...(receipt.voided ? [CMD.alignCenter, CMD.boldOn, CMD.sizeDouble, 'VOID\n', ...PLAIN] : []),
    ...lines(saleLines(receipt, cashierName ?? '', cols)),
    divider(cols),
    ...lines(receipt.lines.flatMap((line) => itemLines(line, cols))),
    divider(cols),
    ...lines(discountLines(receipt, cols)),
    '\n',
    CMD.boldOn,
    CMD.sizeDoubleHeight,
    ...lines([twoCol('TOTAL', amount(receipt.total), cols)]),
    CMD.sizeNormal,
    CMD.boldOff,
    ...lines(creditLines(receipt, cols)),
    divider(cols),
    ...lines(paymentLines(receipt, cols)),
    ...(receipt.discountIds.length > 0 ? signature(receipt, cols) : []),
    ...(tagline || footerText ? footer([tagline, footerText], cols) : []),
    '\n\n\n',
    ...(openDrawer ? [CMD.drawerKick] : []),
    ...(autoCut ? [CMD.fullCut] : []),
  ]);
}

const PLAIN = [CMD.sizeNormal, CMD.boldOff, CMD.alignLeft];

function header(companyName: string, branchName: string, contact: readonly string[], cols: number): PrintChunk[] {
  // Double width halves the columns.
  const company = lines(wrap(companyName, Math.floor(cols / 2)));
  const branch = branchName ? lines(wrap(branchName, cols)) : [];
  return [
    CMD.alignCenter,
    CMD.boldOn,
    CMD.sizeDouble,
    ...company,
    CMD.sizeNormal,
    ...branch,
    CMD.boldOff,
    ...lines(contact.flatMap((text) => wrap(text, cols))),
    CMD.alignLeft,
    divider(cols),
  ];
}

function saleLines({ number, soldAt, customer }: Receipt, cashierName: string, cols: number): string[] {
  const sold = deviceTime(soldAt);
  return [
    `Transaction: ${number}`,
    ...(sold ? [`Date: ${sold.day} ${sold.time}`] : []),
    ...wrapName(`Cashier: ${cashierName}`, cols),
    ...(customer ? wrapName(`Customer: ${customer}`, cols) : []),
  ];
}

function itemLines(line: ReceiptLine, cols: number): string[] {
  const { name, variant, discount, discountCode, lot, expiry } = line;
  const day = dayOf(expiry);
  const batch = [lot && `Lot ${lot}`, day && `Exp ${formatDayKey(day)}`].filter(Boolean).join(' - ');
  return [
    ...wrapName([name, variant].filter(Boolean).join(' - '), cols),
    ...soldLines(line, cols),
    ...(discount > 0 ? [minusLine('  ', discountCode, discount, cols)] : []),
    ...(batch ? wrap(batch, cols - 2).map((text) => `  ${text}`) : []),
  ];
}

/** Where there is no room, the unit's name is cut, never a price. */
function soldLines({ quantity, unit, unitPrice, gross }: ReceiptLine, cols: number): string[] {
  const count = `  ${qtyText(quantity)}`;
  const price = `x ${amount(unitPrice)}`;
  const total = amount(gross);
  const room = cols - [count, price, total].join(' ').length;
  if (room < 0) return [`${count} ${price}`, total.padStart(cols)];
  const shortUnit = unit.slice(0, Math.max(0, room - 1)).trim();
  return [twoCol([count, shortUnit, price].filter(Boolean).join(' '), total, cols)];
}

function discountLines(receipt: Receipt, cols: number): string[] {
  const { gross, lineDiscounts, subtotal, discount, discountCode } = receipt;
  if (lineDiscounts === 0 && discount <= 0) return [];
  return [
    twoCol('Items', amount(gross), cols),
    ...(lineDiscounts > 0 ? [twoCol('Item discounts', amount(-lineDiscounts), cols)] : []),
    ...(discount > 0 ? [twoCol('Subtotal', amount(subtotal), cols), minusLine('', discountCode, discount, cols)] : []),
  ];
}

function minusLine(indent: string, code: string, discount: number, cols: number): string {
  const minus = amount(-discount);
  return twoCol(discountLabel(indent, code, minus, cols), minus, cols);
}

function creditLines({ creditNotes, pointsRedeemed, pointsEarned }: Receipt, cols: number): string[] {
  return [
    ...creditNotes.map((note) => twoCol(`Credit ${note.number || '-'}`, amount(-note.amount), cols)),
    ...(pointsRedeemed > 0 ? [twoCol('Points Redeemed', `-${points(pointsRedeemed)} pts`, cols)] : []),
    ...(pointsEarned > 0 ? [twoCol('Points Earned', `+${points(pointsEarned)} pts`, cols)] : []),
  ];
}

function paymentLines({ payments, change }: Receipt, cols: number): string[] {
  return [
    ...payments.map((payment) => twoCol(payment.method || '?', amount(payment.amount), cols)),
    ...(change > 0 ? [twoCol('Change', amount(change), cols)] : []),
  ];
}

/** Who bought with a discount on an ID signs for it. */
function signature({ customer, discountIds }: Receipt, cols: number): PrintChunk[] {
  return [
    divider(cols),
    '\n\n',
    `${'_'.repeat(cols)}\n`,
    CMD.alignCenter,
    ...lines(customer ? wrap(customer, cols) : []),
    ...lines(discountIds.flatMap((id) => wrap(`ID No: ${id}`, cols))),
    'Customer signature\n',
    CMD.alignLeft,
  ];
}

function footer(texts: string[], cols: number): PrintChunk[] {
  const wrapped = texts.flatMap((text) => (text ? wrap(text, cols) : []));
  return [divider(cols), CMD.alignCenter, ...lines(wrapped), CMD.alignLeft];
}

function points(count: number): string {
  return amount(count * 100).replace(/\.00$/, '');
}
