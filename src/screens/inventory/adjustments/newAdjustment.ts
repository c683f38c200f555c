import type { AdjustmentForm } from '@/client/inventory/adjustments';
import type { ProductModel } from '@/client/products/products';
import type { Form } from '@/kit/form/useForm';
import { productCode } from '@/rules/productCode';

export interface AdjustmentStepProps {
  form: Form<AdjustmentForm, boolean>;
}

export const NEW_ADJUSTMENT: AdjustmentForm = {
  mode: 'count_correction',
  productId: '',
  productName: '',
  productCode: null,
  variantId: null,
  warehouseId: '',
  reason: '',
  counts: {},
  quantity: '',
  removes: true,
  batchId: null,
};

/** Picks another product, or none. What was typed about the lots of the one before goes with it. */
export function withProduct(product: ProductModel | null): Partial<AdjustmentForm> {
  return {
    productId: product?.id ?? '',
    productName: product?.name ?? '',
    productCode: productCode(product),
    variantId: null,
    counts: {},
    batchId: null,
  };
}

/** Something that another product would take away, or that would be booked on it. */
export function hasTypedQuantity({ counts, quantity }: AdjustmentForm): boolean {
  return [quantity, ...Object.values(counts)].some((typed) => typed.trim() !== '');
}
