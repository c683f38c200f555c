/** In the order in which forms offer them. */
export const PAYMENT_METHOD_TYPES = ['cash', 'bank', 'ewallet', 'card', 'check', 'other'] as const;
