import { queryClient } from '@/client/cache/queryClient';
import { PRODK } from '@/client/cache/queryKeys';
import { apiErrorStatus } from '@/client/http/errors';
import { createReceipt, updateReceipt, type ReceiptDetail } from '@/client/inventory/goodsReceipts';
import { ChangedReceiptError, changesSince, findUnchanged, isReceived } from '@/client/inventory/receiptChanges';
import { fetchPriceLevels, type PriceLevel } from '@/client/products/priceLevels';

import { entryOf, isTyped, typedOnto, type ReceiptEntry, type ReceiptVersion } from './ReceiptEntry';

/** Saves a delivery as a draft, unless others have changed its goods. */
export async function saveReceipt(
  entry: ReceiptEntry,
  { canPrice, canRead }: { canPrice: boolean; canRead: boolean },
): Promise<ReceiptDetail> {
  const { d, lines, key, known } = entry;
  let { id } = entry;
  const levels = async () => (canPrice ? levelsFor(entry) : undefined);
  if (id === '') {
    const made = await createReceipt({ ...d, lines }, key, await levels());
    if (known.length === 0) return made;
    // An earlier try may have made the draft, and others may have changed it since.
    ({ id } = made);
  }
  if (!canRead) return updateReceipt(id, { ...d, lines }, await levels());
  const stored = await findUnchanged(id, goodsOf(entry), ...known.map(goodsOf));
  if (!isTyped(entry) && stored.status !== 'cancelled') return stored;
  if (isReceived(stored)) throw new ChangedReceiptError(stored, changesSince(goodsOf(entry), stored));
  return updateReceipt(id, { ...typedOnto(entryOf(stored), entry).d, lines }, await levels());
}

function goodsOf({ d, lines }: ReceiptVersion) {
  return { warehouseId: d.warehouseId, lines };
}

/** Without the levels, the new prices that were typed for them would be lost. */
async function levelsFor({ lines }: ReceiptVersion): Promise<PriceLevel[]> {
  if (lines.every(({ price }) => price === null)) return [];
  try {
    return await queryClient.fetchQuery({ queryKey: PRODK.levels, queryFn: fetchPriceLevels, staleTime: 30_000 });
  } catch (error) {
    // Somebody who may not see the levels can't have typed prices for them.
    if (apiErrorStatus(error) === 403) return [];
    throw error;
  }
}
