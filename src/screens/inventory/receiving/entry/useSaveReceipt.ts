import { useWrite } from '@/client/cache/useWrite';
import { apiErrorMessage, failureTitle } from '@/client/http/errors';
import { confirmReceipt, type ReceiptDetail } from '@/client/inventory/goodsReceipts';
import { ChangedReceiptError, changedTitle, isReceived } from '@/client/inventory/receiptChanges';
import { RECEIPT_CHANGES } from '@/client/inventory/useReceiving';
import { selling } from '@/client/register/useCatalog';
import { notify } from '@/platform/notices';

import type { ReceiptEntry } from './ReceiptEntry';
import { saveReceipt } from './saveReceipt';
import type { EntryKeeper } from './useReceiptSession';

interface Input {
  entry: ReceiptEntry;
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
}

/** Reports the result itself, also to somebody who has left the screen in the meantime. */
export function useSaveReceipt({ keeper, ...rights }: SaveOptions) {
  const run = async ({ entry, receive }: Input): Promise<Saved> => {
    let receipt: ReceiptDetail;
    try {
      receipt = await saveReceipt(entry, rights);
    } catch (error) {
      const title = changedTitle(error) ?? failureTitle(error, 'Could not save receipt');
      // What others have typed may stand nowhere else.
      notify('error', title, apiErrorMessage(error), error instanceof ChangedReceiptError ? 15_000 : undefined);
      throw error;
    }
    if (!receive && !isReceived(receipt)) {
      keeper?.finish();
      notify('success', 'Draft saved', 'Confirm it from the receipt when the goods arrive.');
      return { receipt, done: true };
    }
    try {
      if (!isReceived(receipt)) await confirmReceipt(receipt.id);
    } catch (error) {
      keeper?.finish();
      const title = receipt.status === 'draft' ? 'Saved as a draft, not received' : 'Could not save receipt';
      notify('error', failureTitle(error, title), apiErrorMessage(error));
      return { receipt, done: false };
    }
    // Not before: if the app ends, the delivery comes back, and is still received only once.
    keeper?.finish();
    notify('success', 'Stock received', 'On-hand quantities updated.');
    return { receipt, done: true };
  };

  return useWrite(selling(run), RECEIPT_CHANGES, null);
}
