/**
 * What a product's barcode is compared by. A 12-digit code is also printed, read and typed with a 0 in front,
 * as one of 13 digits.
 */
export function barcodeKey(code: string): string {
  const text = code.trim();
  return /^0\d{12}$/.test(text) ? text.slice(1) : text;
}

/** Every way in which a stored barcode may spell the same code: `barcode IN (…)`. */
export function barcodeSpellings(code: string): string[] {
  const key = barcodeKey(code);
  return /^\d{12}$/.test(key) ? [key, `0${key}`] : [key];
}
