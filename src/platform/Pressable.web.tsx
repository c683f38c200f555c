export { Pressable } from 'react-native';

/** Browsers tell of a move only once it is one. */
export function movedBy(): number {
  return Infinity;
}
