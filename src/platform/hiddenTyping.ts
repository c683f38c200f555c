/** Dots stand in the place of what is typed. */
export const HIDDEN_TYPING = { secureTextEntry: true, style: {} };
