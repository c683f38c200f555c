/** What a message calls a field: `payments.0.reference_no` is the "reference no". */
export function fieldWords(field: string): string {
  return field.slice(field.lastIndexOf('.') + 1).replaceAll('_', ' ');
}
