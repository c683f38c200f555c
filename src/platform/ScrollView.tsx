import type { Ref } from 'react';
import { ScrollView as NativeScrollView, type ScrollViewProps } from 'react-native';

export type ScrollView = NativeScrollView;

/** By itself, Android's gives the first tap to the keyboard, which it closes, and the button needs a second one. */
export function ScrollView(props: ScrollViewProps & { ref?: Ref<NativeScrollView> }) {
  return <NativeScrollView keyboardShouldPersistTaps="handled" {...props} />;
}
