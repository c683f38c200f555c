import type { PropsWithChildren, ReactNode } from 'react';
import { ScrollView, View } from 'react-native';

import { AboveKeyboard } from '@/kit/AboveKeyboard';
import { useShellLayout } from '@/kit/shellLayout';
import { useRoomForBar } from '@/kit/useRoomForBar';

import { FORM_WIDTH } from './BottomBar';
import { useWideForm } from './useWideForm';

interface FormPageProps extends PropsWithChildren {
  /** Stays in place below the form. */
  bar?: ReactNode;
  /** Stands beside the form in a wide window, and in no other. */
  aside?: ReactNode;
  maxWidth?: number;
}

/** A page for a form: it scrolls, keeps the focused field above the keyboard, and its bar in sight. */
export function FormPage({ bar, aside, maxWidth = FORM_WIDTH, children }: FormPageProps) {
  const { tablet } = useShellLayout();
  const room = useRoomForBar();
  const wide = useWideForm() && Boolean(aside);
  return (
    <AboveKeyboard style={{ flex: 1 }}>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={{ flex: 1 }}
        contentContainerStyle={{ alignItems: 'center', padding: tablet ? 24 : 14, paddingBottom: 24 }}
      >
        <View style={{ width: '100%', maxWidth, flexDirection: 'row', alignItems: 'flex-start', gap: 14 }}>
          <View style={{ flex: 1, gap: 14 }}>{children}</View>
          {wide && <View style={{ width: 272, gap: 14 }}>{aside}</View>}
        </View>
      </ScrollView>
      {room && bar}
    </AboveKeyboard>
  );
}
