import type { View } from 'react-native';

/** Finds a view in the app's window. Android's own `measureInWindow` leaves out the status bar, where the app begins. */
export function placeOf(view: View, found: (x: number, y: number, width: number, height: number) => void): void {
  view.measure((_x, _y, width, height, x, y) => found(x, y, width, height));
}
