import { useState } from 'react';

import { queryClient } from '@/client/cache/queryClient';
import { PRODK } from '@/client/cache/queryKeys';
import { useWrite } from '@/client/cache/useWrite';
import { apiErrorMessage, apiErrorStatus } from '@/client/http/errors';
import {
  confirmReceipt,
  createReceipt,
  fetchReceipt,
  updateReceipt,
  type ReceiptDetail,
  type ReceiptDraft,
} from '@/client/inventory/goodsReceipts';
import { isPackLine } from '@/client/inventory/ReceiptLine';
import { RECEIPT_CHANGES } from '@/client/inventory/useReceiving';
import { fetchPriceLevels, type PriceLevel } from '@/client/products/priceLevels';
import { selling } from '@/client/register/useCatalog';
import { notify } from '@/platform/notices';
import { pesosToCentavos } from '@/rules/money';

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
  const [sent] = useState(() => new Set<string>());

  const save = async ({ id, key, draft }: Save): Promise<string> => {
    const levels = canPrice ? await levelsFor(draft) : undefined;
    if (id !== '') {
      await updateReceipt(id, draft, levels);
      return id;
    }
    const isAgain = isRestored || sent.has(key);
    sent.add(key);
    const created = await createReceipt(draft, key, levels);
    // If the first try has created the draft, it contains the entry as it was then.
    if (isAgain) await updateReceipt(created, draft, levels);
    keeper?.finish();
    return created;
  };

  const run = async (input: Save): Promise<Saved> => {
    const { draft, receive } = input;
    let { id } = input;
    try {
      id = await save(input);
      if (!receive) {
        notify('success', 'Draft saved', 'Confirm it from the receipt when the goods arrive.');
        return { id, done: true };
      }
    } catch (error) {
      // A receipt can't be changed once its goods are in stock: an earlier try may have received them, unanswered.
      const received = id === '' ? null : await findReceived(id);
      if (received) return tellReceived(received, draft);
      notify('error', 'Could not save receipt', apiErrorMessage(error));
      throw error;
    }
    try {
      await confirmReceipt(id);
    } catch (error) {
      const received = await findReceived(id);
      if (received) return tellReceived(received, draft);
      notify(
        'error',
        received === null ? 'Saved as a draft, not received' : 'May have been received',
        apiErrorMessage(error),
      );
      return { id, done: false };
    }
    notify('success', 'Stock received', 'On-hand quantities updated.');
    return { id, done: true };
  };

  return useWrite(selling(run), RECEIPT_CHANGES, null);
}

/** The receipt if its goods are in stock, null if they aren't, and undefined if that can't be read now. */
async function findReceived(id: string): Promise<ReceiptDetail | null | undefined> {
  return fetchReceipt(id).then(
    (receipt) => (receipt.status === 'confirmed' ? receipt : null),
    () => undefined,
  );
}

function tellReceived(received: ReceiptDetail, draft: ReceiptDraft): Saved {
  if (goodsOf(received) === goodsOf(draft)) {
    notify('success', 'Stock received', 'On-hand quantities updated.');
  } else {
    notify('info', 'Received at the first try', 'What you changed after it is not in this receipt.');
  }
  return { id: received.id, done: true };
}

function goodsOf({ lines }: Pick<ReceiptDraft, 'lines'>): string {
  return JSON.stringify(
    lines.map((line) => {
      const { productId, qty, unitCost, lot, expiry } = line;
      return [productId, isPackLine(line), qty, pesosToCentavos(unitCost), lot.trim(), expiry];
    }),
  );
}

/** Without the levels, the new prices that were typed for them would be lost. */
async function levelsFor({ lines }: ReceiptDraft): Promise<PriceLevel[]> {
  if (lines.every(({ price }) => price === null)) return [];
  try {
    return await queryClient.fetchQuery({ queryKey: PRODK.levelList, queryFn: fetchPriceLevels, staleTime: 30_000 });
  } catch (error) {
    // Somebody who may not see the levels can't have typed prices for them.
    if (apiErrorStatus(error) === 403) return [];
    throw error;
  }
}
