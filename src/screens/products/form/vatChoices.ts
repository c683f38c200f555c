/** In the order in which the form offers them. */
export const VAT_CHOICES = [
  { value: 'vatable', label: 'VAT inclusive', meaning: '12% VAT is included in the selling price' },
  { value: 'vat_exempt', label: 'VAT exempt', meaning: 'Medicines and SC/PWD-eligible items' },
  { value: 'zero_rated', label: 'Zero-rated', meaning: 'Export or PEZA-registered sales' },
] as const;

/** What a price holds. A shop that charges no VAT has nothing to say of goods that would have it. */
export function vatIn(taxClass: string, chargesVat: boolean) {
  return VAT_CHOICES.find(({ value }) => value === taxClass && (chargesVat || value !== 'vatable'));
}
