import { baseQuantity } from '@/rules/baseQuantity';
import type { Pesos } from '@/rules/money';

/** The selling prices that somebody has changed, as they were typed, by the key of their row. */
export type NewPrices = Readonly<Record<string, string>>;

/** One product of a delivery. */
export interface ReceiptLine {
  productId: string;
  name: string;
  sku: string | null;
  barcode: string | null;
  baseUnit: string | null;
  packUnit: string | null;
  packSize: number | null;
  trackBatches: boolean;
  /** The unit that it is received in. */
  uom: 'base' | 'pack';
  /** In the received unit, as is the cost in pesos. */
  qty: number;
  unitCost: Pesos;
  lot: string;
  /** A day key, or the empty text. */
  expiry: string;
  price: NewPrices | null;
  /** The prices that hold now: the selling price, and those of the other levels by their id. */
  cur: { base: Pesos | null; tiers: Readonly<Record<string, number>> };
  /** Per base unit, before this delivery. */
  prevCost: Pesos | null;
  /** As calculated by the backend, on a line that was read back. */
  lineTotal?: Pesos;
}

/** A pack that contains one unit isn't a pack. */
export function isPackLine(line: ReceiptLine): line is ReceiptLine & { packSize: number } {
  return line.uom === 'pack' && line.packSize !== null && line.packSize > 1;
}

export function baseQty(line: ReceiptLine): number {
  return isPackLine(line) ? baseQuantity(line.qty, line.packSize) : line.qty;
}

export function baseUnitCost(line: ReceiptLine): Pesos {
  return isPackLine(line) ? line.unitCost / line.packSize : line.unitCost;
}
