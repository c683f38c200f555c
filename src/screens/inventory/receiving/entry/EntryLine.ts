import { isPackLine, type ReceiptLine } from '@/client/inventory/ReceiptLine';
import type { ProductModel } from '@/client/products/products';
import { readNumber } from '@/rules/readNumber';
import { roundQty } from '@/rules/roundQty';

/** A line while it is entered. */
export interface EntryLine extends ReceiptLine {
  uid: string;
  /** As typed. What is no amount makes a `unitCost` of NaN. */
  costTxt: string;
  /** The costs before and after the unit was last changed. */
  turned?: { from: string; to: string };
}

/**
 * Gives each line a name of its own, by which React knows it. A draft that is read again gets the same names: a sheet
 * that a lock has closed finds its line.
 */
export function named(lines: readonly EntryLine[]): EntryLine[] {
  const taken = new Set<string>();
  return lines.map((line) => {
    let { uid } = line;
    for (let time = 2; taken.has(uid); time += 1) uid = `${line.productId} ${time}`;
    taken.add(uid);
    return { ...line, uid };
  });
}

export function newLine(product: ProductModel): EntryLine {
  const { id, name, sku, barcode, baseUnit, packUnit, packSize, trackBatches, sellingPrice, costPrice, tiers } =
    product;
  return {
    uid: id,
    productId: id,
    name,
    sku,
    barcode,
    baseUnit,
    packUnit,
    packSize,
    trackBatches,
    uom: 'base',
    qty: 1,
    ...typedCost(costPrice?.toFixed(2) ?? ''),
    lot: '',
    expiry: '',
    price: null,
    cur: {
      base: sellingPrice,
      tiers: Object.fromEntries(
        tiers.filter(({ isDefault }) => !isDefault).map(({ levelId, price }) => [levelId, price]),
      ),
    },
    prevCost: costPrice,
  };
}

/** A line of a saved draft, ready to be changed. */
export function editedLine(line: ReceiptLine): EntryLine {
  return { ...line, uid: line.productId, ...typedCost(line.unitCost.toFixed(2)) };
}

export function typedCost(costTxt: string): Pick<EntryLine, 'costTxt' | 'unitCost'> {
  const cost = readNumber(costTxt, 0);
  return { costTxt, unitCost: cost === 'unreadable' ? Number.NaN : cost };
}

/** The quantity stays as typed; the cost follows the unit. The second of two taps brings back what was typed. */
export function withOtherUnit(line: EntryLine): EntryLine {
  const { packSize, costTxt, unitCost, turned } = line;
  if (packSize === null || packSize <= 1) return line;
  const toPack = !isPackLine(line);
  const cost = toPack ? unitCost * packSize : unitCost / packSize;
  const keepsText = costTxt.trim() === '' || Number.isNaN(cost);
  const followed = keepsText ? costTxt : cost.toFixed(2);
  const to = turned?.to === costTxt ? turned.from : followed;
  return { ...line, uom: toPack ? 'pack' : 'base', ...typedCost(to), turned: { from: costTxt, to } };
}

/** Where a product goes that is added again: -1 for a line of its own, as each lot needs. */
export function mergeLineIndex(lines: readonly ReceiptLine[], product: { id: string; trackBatches: boolean }): number {
  return product.trackBatches ? -1 : lines.findIndex(({ productId }) => productId === product.id);
}

export function withProduct(lines: readonly EntryLine[], product: ProductModel): readonly EntryLine[] {
  const known = lines[mergeLineIndex(lines, product)];
  return known ? withOneMore(lines, known.uid) : named([...lines, newLine(product)]);
}

export function withOneMore(lines: readonly EntryLine[], uid: string): readonly EntryLine[] {
  return lines.map((line) => (line.uid === uid ? { ...line, qty: roundQty(line.qty + 1) } : line));
}
