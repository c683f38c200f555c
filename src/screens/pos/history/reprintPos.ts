import { apiErrorMessage } from '@/client/http/errors';
import { readSaleAgain } from '@/client/register/usePos';
import { notify } from '@/platform/notices';
import { printReceipt } from '@/printing/printReceipt';
import type { PosTransaction } from '@/rules/records/PosTransaction';

/** Prints a sale again and reports the result. It never throws. */
export async function reprintPos(sale: PosTransaction): Promise<void> {
  try {
    await printReceipt(await readSaleAgain(sale));
    notify('success', 'Receipt sent to printer');
  } catch (error) {
    notify('error', 'Print failed', apiErrorMessage(error));
  }
}
