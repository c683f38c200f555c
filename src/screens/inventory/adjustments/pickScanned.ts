import { apiErrorMessage } from '@/client/http/errors';
import { lookupCode } from '@/client/inventory/productSearch';
import type { ProductModel } from '@/client/products/products';
import { notify } from '@/platform/notices';

/** Picks the product with this code, or tells why not. */
export async function pickScanned(code: string, onPick: (product: ProductModel) => void): Promise<void> {
  try {
    const product = await lookupCode(code, 'count');
    if (product) onPick(product);
    else notify('error', 'No product with that barcode', code);
  } catch (error) {
    notify('error', 'Could not look up barcode', apiErrorMessage(error));
  }
}
