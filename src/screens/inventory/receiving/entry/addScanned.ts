import { apiErrorMessage } from '@/client/http/errors';
import { lookupCode } from '@/client/inventory/productSearch';
import type { ProductModel } from '@/client/products/products';
import type { ScanFeedback } from '@/kit/scanner/ScannerView';

/** Adds the product with this code, and tells what became of it. `onAdd` returns false when the form is closed. */
export async function addScanned(code: string, onAdd: (product: ProductModel) => unknown): Promise<ScanFeedback> {
  try {
    const product = await lookupCode(code, 'delivery');
    if (!product) return { text: `No product with barcode ${code}`, tone: 'warn' };
    if (onAdd(product) === false) return { text: `${product.name} was not added`, tone: 'warn' };
    return { text: `Added ${product.name}`, tone: 'ok' };
  } catch (error) {
    return { text: `Could not look up barcode: ${apiErrorMessage(error)}`, tone: 'warn' };
  }
}
