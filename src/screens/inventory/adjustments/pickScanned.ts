import { apiErrorMessage } from '@/client/http/errors';
import { lookupCode } from '@/client/inventory/productSearch';
import type { ProductModel } from '@/client/products/products';
import { warn } from '@/platform/notices';

/** Picks the product with this code, or tells why not. */
export async function pickScanned(code: string, onPick: (product: ProductModel) => void): Promise<void> {
  try {
    const product = await lookupCode(code, 'count');
    if (product) onPick(product);
    else warn('No product with that barcode', code);
  } catch (error) {
    warn('Could not look up barcode', apiErrorMessage(error));
  }
}
