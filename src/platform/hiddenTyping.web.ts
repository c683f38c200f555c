/**
 * Dots stand in the place of what is typed, in a field that isn't for passwords: browsers save those, and fill them in
 * for whoever picks the owner's name next.
 */
export const HIDDEN_TYPING = CSS.supports('-webkit-text-security', 'disc')
  ? { secureTextEntry: false, style: { WebkitTextSecurity: 'disc' } }
  : { secureTextEntry: true, style: {} };
