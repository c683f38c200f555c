import { useState } from 'react';

import { queryClient } from '@/client/cache/queryClient';
import { PRODK } from '@/client/cache/queryKeys';
import { useWrite } from '@/client/cache/useWrite';
import { apiErrorMessage, apiErrorStatus, failureTitle } from '@/client/http/errors';
import { confirmReceipt, createReceipt, updateReceipt, type ReceiptDraft } from '@/client/inventory/goodsReceipts';
import { RECEIPT_CHANGES } from '@/client/inventory/useReceiving';
import { fetchPriceLevels, type PriceLevel } from '@/client/products/priceLevels';
import { selling } from '@/client/register/useCatalog';
import { notify } from '@/platform/notices';

import type { EntryKeeper } from './useReceiptSession';

interface Save {
  /** Empty for a receipt that was never saved. */
  id: string;
  /** Of the entry, for that case. */
  key: string;
  draft: ReceiptDraft;
  /** The goods are here: they go into stock at once. */
  receive: boolean;
}

interface Saved {
  id: string;
  /** False if the goods were to be received, but are only a draft, or nobody knows. */
  done: boolean;
}

/**
 * Reports the result itself, also to somebody who has left the screen in the meantime. An entry that was restored after
 * a restart may have been sent before.
 */
export function useSaveReceipt(canPrice: boolean, keeper?: EntryKeeper, isRestored = false) {
  /** The entries that were sent, by key, and the drafts as they certainly stand on the server, by id. */
  const [sent] = useState(() => new Map<string, string>());

  const save = async ({ id, key, draft }: Save): Promise<string> => {
    const content = JSON.stringify(draft);
    if (sent.get(id) === content) return id;
    const levels = canPrice ? await levelsFor(draft) : undefined;
    const isAgain = id !== '' || isRestored || sent.has(key);
    sent.set(key, '');
    const receipt = id || (await createReceipt(draft, key, levels));
    // If the first try has created the draft, it contains the entry as it was then.
    if (isAgain) await updateReceipt(receipt, draft, levels);
    sent.set(receipt, content);
    if (id === '') keeper?.finish();
    return receipt;
  };

  const run = async (input: Save): Promise<Saved> => {
    let { id } = input;
    try {
      id = await save(input);
    } catch (error) {
      notify('error', failureTitle(error, 'Could not save receipt'), apiErrorMessage(error));
      throw error;
    }
    if (!input.receive) {
      notify('success', 'Draft saved', 'Confirm it from the receipt when the goods arrive.');
      return { id, done: true };
    }
    try {
      await confirmReceipt(id);
    } catch (error) {
      notify('error', failureTitle(error, 'Saved as a draft, not received'), apiErrorMessage(error));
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
  try {
    return await queryClient.fetchQuery({ queryKey: PRODK.levels, queryFn: fetchPriceLevels, staleTime: 30_000 });
  } catch (error) {
    // Somebody who may not see the levels can't have typed prices for them.
    if (apiErrorStatus(error) === 403) return [];
    throw error;
  }
}
