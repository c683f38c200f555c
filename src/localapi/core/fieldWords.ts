/** The name of a field in messages: `payments.0.reference_no` becomes "reference no". */
export function fieldWords(field: string): string {
  return field.slice(field.lastIndexOf('.') + 1).replaceAll('_', ' ');
}
