import type { Ref } from 'react';
import { ScrollView as NativeScrollView, type ScrollViewProps } from 'react-native';

export type ScrollView = NativeScrollView;

/** By itself, Android's gives the first tap to the keyboard, which it closes, and the button needs a second one. */
export function ScrollView(props: ScrollViewProps & { ref?: Ref<NativeScrollView> }) {
  return <NativeScrollView keyboardShouldPersistTaps="handled" {...props} />;
}

/**
 * For a list whose rows are tapped as soon as it stands still. A list asks for the end of its momentum, which Android
 * tells 0.1 s late, and takes all taps until then.
 */
export function renderCalmScroll(props: ScrollViewProps) {
  return <ScrollView {...props} onMomentumScrollBegin={undefined} onMomentumScrollEnd={undefined} />;
}
