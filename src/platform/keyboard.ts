import { Dimensions, Keyboard } from 'react-native';

/** How far the on-screen keyboard reaches above the bottom edge of the screen. */
export function keyboardInset(): number {
  const frame = Keyboard.metrics();
  return frame ? Math.max(0, Dimensions.get('screen').height - frame.screenY) : 0;
}

export function watchKeyboard(changed: () => void): () => void {
  const events = ['keyboardDidShow', 'keyboardDidChangeFrame', 'keyboardDidHide'] as const;
  const subscriptions = events.map((event) => Keyboard.addListener(event, changed));
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}

/** Android's scroll views do this by themselves when they shrink. */
export function revealFocusedField(): void {}
