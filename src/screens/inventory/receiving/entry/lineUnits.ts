import { isPackLine, type ReceiptLine } from '@/client/inventory/ReceiptLine';

/** The unit that a line is received in. */
export function receivedUnit(line: ReceiptLine): string {
  return isPackLine(line) ? (line.packUnit ?? 'pack') : stockUnit(line);
}

export function stockUnit({ baseUnit }: ReceiptLine): string {
  return baseUnit ?? 'pc';
}

/** What the unit cost is for: "pc", or "box of 24". */
export function costUnit(line: ReceiptLine): string {
  return isPackLine(line) ? `${receivedUnit(line)} of ${line.packSize}` : receivedUnit(line);
}
