import type { View } from 'react-native';

/** Finds a view in the page's window. */
export function placeOf(view: View, found: (x: number, y: number, width: number, height: number) => void): void {
  view.measureInWindow(found);
}
