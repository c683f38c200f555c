/** The terms that a customer or an order can have: within how many days they pay. */
export const TERMS = ['net_7', 'net_15', 'net_30', 'net_60'] as const;

export const USUAL_TERMS = 'net_30';
