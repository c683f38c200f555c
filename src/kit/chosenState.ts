import type { Role } from 'react-native';

const CHECKED = new Set<string>(['radio', 'switch', 'checkbox']);

/** Tells a screen reader whether a control is the chosen one, in the terms of its role. */
export function chosenState(chosen: boolean | undefined, role: Role | (string & {}) = 'button'): object {
  if (CHECKED.has(role)) return { 'aria-checked': chosen };
  // Android calls a chosen button "selected". Browsers know that only of tabs and options, and call a button "pressed".
  return role === 'button' ? { 'aria-selected': chosen, 'aria-pressed': chosen } : { 'aria-selected': chosen };
}
