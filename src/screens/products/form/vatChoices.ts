/** In the order in which the form offers them. */
export const VAT_CHOICES = [
  { value: 'vatable', label: 'VAT inclusive', meaning: '12% VAT is included in the selling price' },
  { value: 'vat_exempt', label: 'VAT exempt', meaning: 'Medicines and SC/PWD-eligible items' },
  { value: 'zero_rated', label: 'Zero-rated', meaning: 'Export or PEZA-registered sales' },
] as const;

/** The VAT in a product's price. Undefined for VATable goods of a shop that charges no VAT. */
export function vatIn(taxClass: string, chargesVat: boolean) {
  return VAT_CHOICES.find(({ value }) => value === taxClass && (chargesVat || value !== 'vatable'));
}
