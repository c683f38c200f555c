import type { PropsWithChildren } from 'react';
import { ScrollView, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { AboveKeyboard } from './AboveKeyboard';
import { SPACE } from './theme/spacing';
import { useThemeColor } from './theme/tokens';

/** A page of its own, for what comes before the app's frame. It scrolls when the window is short. */
export function CenteredPage({ maxWidth = 520, children }: PropsWithChildren<{ maxWidth?: number }>) {
  const canvas = useThemeColor('color-canvas');
  return (
    <SafeAreaView style={{ flex: 1, backgroundColor: canvas }}>
      <AboveKeyboard style={{ flex: 1 }}>
        <ScrollView
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={{ flexGrow: 1, justifyContent: 'center', alignItems: 'center', padding: SPACE.xl }}
        >
          <View style={{ width: '100%', maxWidth }}>{children}</View>
        </ScrollView>
      </AboveKeyboard>
    </SafeAreaView>
  );
}
