/** In the order in which forms offer them. */
export const PRODUCT_TYPES = [
  { value: 'physical', label: 'Physical' },
  { value: 'service', label: 'Service' },
  { value: 'digital', label: 'Digital' },
  { value: 'bundle', label: 'Bundle' },
] as const;

export const TAX_CLASSES = [
  { value: 'vatable', label: 'VATable' },
  { value: 'zero_rated', label: 'Zero-rated' },
  { value: 'vat_exempt', label: 'VAT-exempt' },
] as const;

/** Whether products of this type are kept on a shelf and counted. */
export function isStockedType(type: string): boolean {
  return type === 'physical' || type === 'bundle';
}
