/** On an iPad, the keypad for numbers lacks these signs. */
export const SIGNED_PAD = 'numbers-and-punctuation';
