/** The keypad that has a minus and more than one point, too. */
export const SIGNED_PAD = 'numeric';
