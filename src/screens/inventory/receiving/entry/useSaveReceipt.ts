import { useState } from 'react';

import { queryClient } from '@/client/cache/queryClient';
import { PRODK } from '@/client/cache/queryKeys';
import { useWrite } from '@/client/cache/useWrite';
import { apiErrorMessage, apiErrorStatus, failureTitle } from '@/client/http/errors';
import {
  confirmReceipt,
  createReceipt,
  updateReceipt,
  type ReceiptDetail,
  type ReceiptDraft,
} from '@/client/inventory/goodsReceipts';
import { changedTitle, findUnchanged } from '@/client/inventory/receiptChanges';
import { RECEIPT_CHANGES } from '@/client/inventory/useReceiving';
import { fetchPriceLevels, type PriceLevel } from '@/client/products/priceLevels';
import { selling } from '@/client/register/useCatalog';
import { isDirty } from '@/kit/form/drafts';
import { notify } from '@/platform/notices';

import { entryOf } from './ReceiptEntry';
import type { EntryKeeper } from './useReceiptSession';

interface Save {
  /** Empty for a receipt that was never saved. */
  id: string;
  /** Of the entry, for that case. */
  key: string;
  draft: ReceiptDraft;
  /** The draft before anything was typed. */
  opened: ReceiptDraft;
  /** The goods are here: they go into stock at once. */
  receive: boolean;
}

interface Saved {
  receipt: ReceiptDetail;
  /** False if the goods were to be received, but are only a draft, or nobody knows. */
  done: boolean;
}

interface SaveOptions {
  canPrice: boolean;
  /** On a device, somebody may receive goods who may not look at drafts. */
  canRead: boolean;
  keeper?: EntryKeeper;
  /** After a restart: the entry may have been sent before. */
  isRestored: boolean;
}

/** Reports the result itself, also to somebody who has left the screen in the meantime. */
export function useSaveReceipt({ canPrice, canRead, keeper, isRestored }: SaveOptions) {
  /** The keys of the new entries that were sent. */
  const [sent] = useState(() => new Set<string>());

  const save = async ({ id, key, draft, opened, receive }: Save): Promise<ReceiptDetail> => {
    const stored = id !== '' && canRead ? await findUnchanged(id, opened, draft) : undefined;
    // Nothing was typed. If only the answer to the last try got lost, it must be asked for again as it was.
    if (stored && receive && !isDirty(draft, opened)) return stored;
    const levels = canPrice ? await levelsFor(draft) : undefined;
    if (id !== '') return updateReceipt(id, draft, levels, stored && { opened, stored: entryOf(stored).d });
    const isAgain = isRestored || sent.has(key);
    sent.add(key);
    const made = await createReceipt(draft, key, levels);
    // If the first try has created the draft, it contains the entry as it was then.
    const receipt = isAgain ? await updateReceipt(made.id, draft, levels) : made;
    keeper?.finish();
    return receipt;
  };

  const run = async (input: Save): Promise<Saved> => {
    let receipt: ReceiptDetail;
    try {
      receipt = await save(input);
    } catch (error) {
      const title = changedTitle(error) ?? failureTitle(error, 'Could not save receipt');
      notify('error', title, apiErrorMessage(error));
      throw error;
    }
    if (!input.receive) {
      notify('success', 'Draft saved', 'Confirm it from the receipt when the goods arrive.');
      return { receipt, done: true };
    }
    try {
      await confirmReceipt(receipt.id);
    } catch (error) {
      const title = receipt.status === 'draft' ? 'Saved as a draft, not received' : 'Could not save receipt';
      notify('error', failureTitle(error, title), apiErrorMessage(error));
      return { receipt, done: false };
    }
    notify('success', 'Stock received', 'On-hand quantities updated.');
    return { receipt, done: true };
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
