import { queryClient } from '@/client/cache/queryClient';
import { PRODK } from '@/client/cache/queryKeys';
import { useWrite } from '@/client/cache/useWrite';
import { apiErrorMessage } from '@/client/http/errors';
import { confirmReceipt, createReceipt, updateReceipt, type ReceiptDraft } from '@/client/inventory/goodsReceipts';
import { RECEIPT_CHANGES } from '@/client/inventory/useReceiving';
import { fetchPriceLevels, type PriceLevel } from '@/client/products/priceLevels';
import { selling } from '@/client/register/useCatalog';
import { notify } from '@/platform/notices';

import type { EntryKeeper } from './useReceiptSession';

interface Save {
  /** Empty for a receipt that was never saved. */
  id: string;
  draft: ReceiptDraft;
  /** The goods are here: they go into stock at once. */
  receive: boolean;
}

interface Saved {
  id: string;
  /** False for goods that were to be received, and are only a draft. */
  done: boolean;
}

/** It tells how it went by itself, also to someone who has left the screen meanwhile. */
export function useSaveReceipt(canPrice: boolean, keeper?: EntryKeeper) {
  const save = async ({ id, draft }: Save): Promise<string> => {
    const levels = canPrice ? await levelsFor(draft) : undefined;
    if (id !== '') {
      await updateReceipt(id, draft, levels);
      return id;
    }
    const created = await createReceipt(draft, levels);
    keeper?.finish();
    return created;
  };

  const run = async (input: Save): Promise<Saved> => {
    const id = await save(input).catch((error: unknown) => {
      notify('error', 'Could not save receipt', apiErrorMessage(error));
      throw error;
    });
    if (!input.receive) {
      notify('success', 'Draft saved', 'Confirm it from the receipt when the goods arrive.');
      return { id, done: true };
    }
    try {
      await confirmReceipt(id);
    } catch (error) {
      notify('error', 'Saved as a draft, not received', apiErrorMessage(error));
      return { id, done: false };
    }
    notify('success', 'Stock received', 'On-hand quantities updated.');
    return { id, done: true };
  };

  return useWrite(selling(run), RECEIPT_CHANGES, null);
}

/** Without the levels, the new prices that were typed for them would be lost. */
async function levelsFor({ lines }: ReceiptDraft): Promise<PriceLevel[]> {
  if (lines.every(({ price }) => price === null)) return [];
  return queryClient.fetchQuery({ queryKey: PRODK.levelList, queryFn: fetchPriceLevels, staleTime: 30_000 });
}
