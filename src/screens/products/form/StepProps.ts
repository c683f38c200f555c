import type { ProductDraft } from '@/rules/productDraft';

export interface StepProps {
  draft: ProductDraft;
  change: (fields: Partial<ProductDraft>) => void;
  /** A save was tried: what is missing shows. */
  tried: boolean;
}
