/*
 * Types the one form object the steps share, draft included.
 */
import type { ProductDraft, ProductModel } from '@/client/products/products';
import type { Form } from '@/kit/form/useForm';

export interface StepProps {
  form: Form<ProductDraft, ProductModel>;
}
