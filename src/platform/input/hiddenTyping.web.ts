/**
 * Shows dots instead of the typed text, without being a password field: browsers save passwords, and would fill them in
 * for the next person who picks the owner's name.
 */
export const HIDDEN_TYPING = CSS.supports('-webkit-text-security', 'disc')
  ? { secureTextEntry: false, style: { WebkitTextSecurity: 'disc' } }
  : { secureTextEntry: true, style: {} };
