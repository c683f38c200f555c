/** Shows dots instead of the typed text. */
export const HIDDEN_TYPING = { secureTextEntry: true, style: {} };
