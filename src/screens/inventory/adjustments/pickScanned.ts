import { apiErrorMessage } from '@/client/http/errors';
import { lookupCode } from '@/client/inventory/productSearch';
import type { ProductModel } from '@/client/products/products';
import { warn } from '@/platform/notices';

let latest = 0;

/**
 * Picks the product with this code, or tells why not. On a slow line, somebody who has scanned the wrong product scans
 * the right one before the first shows.
 */
export async function pickScanned(code: string, onPick: (product: ProductModel) => void): Promise<void> {
  latest += 1;
  const own = latest;
  try {
    const product = await lookupCode(code, 'count');
    if (own !== latest) return;
    if (product) onPick(product);
    else warn('No product with that barcode', code);
  } catch (error) {
    warn('Could not look up barcode', apiErrorMessage(error));
  }
}
