import { counted, fmt, peso } from '@/rules/fmt';

import { fetchReceipt, type ReceiptDetail } from './goodsReceipts';
import { isPackLine, type ReceiptLine } from './ReceiptLine';

/** What somebody looked at before they went on. */
type Seen = Pick<ReceiptDetail, 'warehouseId'> & { lines: readonly ReceiptLine[] };

/** Somebody else has changed what a delivery puts into stock. Nothing was sent. */
export class ChangedReceiptError extends Error {
  constructor(
    readonly receipt: ReceiptDetail,
    changes: string,
  ) {
    super(changes);
  }
}

/** For the notice of a failure. */
export function changedTitle(error: unknown): string | undefined {
  return error instanceof ChangedReceiptError ? 'Somebody has changed this draft: look again' : undefined;
}

/** Reads a draft again, and refuses goods that differ from all versions that were seen. */
export async function findUnchanged(id: string, ...seen: readonly Seen[]): Promise<ReceiptDetail> {
  const receipt = await fetchReceipt(id);
  const changes = seen.map((version) => changesSince(version, receipt));
  if (changes[0] && changes.every(Boolean)) throw new ChangedReceiptError(receipt, changes[0]);
  return receipt;
}

/** The empty text for none. */
export function changesSince(seen: Seen, { warehouseId, warehouse, lines }: ReceiptDetail): string {
  const before = seen.lines.map(lineText);
  const now = lines.map(lineText);
  return [
    listed('Now', without(before, now)),
    listed('Before', without(now, before)),
    seen.warehouseId === warehouseId ? '' : `The goods go to ${warehouse ?? 'another warehouse'}.`,
  ]
    .filter(Boolean)
    .join(' ');
}

function listed(when: string, [first, ...others]: readonly string[]): string {
  if (first === undefined) return '';
  return `${when}: ${first}${others.length > 0 ? ` and ${counted(others.length, 'more line')}` : ''}.`;
}

/** The same text may stand there twice. */
function without(taken: readonly string[], texts: readonly string[]): string[] {
  const rest = [...taken];
  return texts.filter((text) => {
    const at = rest.indexOf(text);
    if (at >= 0) rest.splice(at, 1);
    return at < 0;
  });
}

/** Equal for lines that put the same into stock. */
function lineText(line: ReceiptLine): string {
  const { name, qty, baseUnit, packUnit, unitCost, trackBatches, lot, expiry, price } = line;
  const unit = isPackLine(line) ? `${packUnit ?? 'pack'} of ${line.packSize}` : (baseUnit ?? 'unit');
  return [
    `${name}, ${qty} at ${peso(unitCost)} per ${unit}`,
    trackBatches && `lot ${lot.trim()}`,
    trackBatches && expiry !== '' && `expires ${fmt.dateShort(expiry)}`,
    price && `sells for ${[...new Set(Object.values(price).map(peso))].join(', ')}`,
  ]
    .filter(Boolean)
    .join(', ');
}
