export { Pressable } from 'react-native';

/** Browsers tell of a move only once it is one. */
export function movedBy(): number {
  return Infinity;
}

/** A browser's click goes to what lies under the finger once it is lifted. */
export function touchedAt(): number {
  return Infinity;
}
