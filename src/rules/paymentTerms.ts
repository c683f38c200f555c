/** The payment terms of customers and orders on a device: within how many days they pay. */
export const TERMS = ['net_7', 'net_15', 'net_30', 'net_60'] as const;

export const USUAL_TERMS = 'net_30';

/** The payment terms of a server, the usual ones first. */
export const SERVER_TERMS = ['cod', 'net_15', 'net_30', 'net_45', 'net_60', 'net_90'] as const;

/** When an account has to pay, or null if nothing is known about it. */
export function termsLabel(terms: string | null): string | null {
  if (terms === null || terms === '') return null;
  if (terms === 'cod') return 'Cash on delivery';
  const days = /^net_(\d+)$/.exec(terms)?.[1];
  return days === undefined ? terms.replaceAll('_', ' ') : `Due in ${days} days`;
}
