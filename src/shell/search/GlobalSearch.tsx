import { useEffect, useRef } from 'react';
import { View, type TextInput } from 'react-native';

import { SearchField } from '@/kit/picker/SearchField';
import { useBackAction } from '@/kit/sheets/useBackAction';
import { useThemeColors } from '@/kit/theme/tokens';

import { useSearchUi } from './searchUi';

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

/** The box that searches the whole business. `GlobalSearchPanel` shows the results. */
export function GlobalSearch() {
  const colors = useThemeColors();
  const { q, focused, setQ, setFocused, setAnchor, move, enter, close } = useSearchUi();
  const box = useRef<View>(null);
  const field = useRef<TextInput>(null);
  useBackAction(focused, close);
  // The next person to unlock the device must not see the typed text.
  useEffect(() => close, [close]);
  useEffect(() => {
    if (!focused) field.current?.blur();
  }, [focused]);

  const measure = () => box.current?.measureInWindow((x, y, w, h) => setAnchor({ x, y, w, h }));
  return (
    <View
      ref={box}
      onLayout={measure}
      style={{
        width: 340,
        flexShrink: 1,
        borderRadius: 10,
        boxShadow: focused ? `0 0 0 3px ${colors['color-brand-soft']}` : undefined,
      }}
    >
      <SearchField
        ref={field}
        value={q}
        onChangeText={setQ}
        onFocus={() => {
          measure();
          setFocused();
        }}
        onKeyPress={(event) => {
          const step = STEPS[event.nativeEvent.key];
          if (step === undefined) return;
          event.preventDefault();
          move(step);
        }}
        blurOnSubmit={false}
        onSubmitEditing={enter}
        placeholder="Search orders, products, customers…"
        accessibilityLabel="Search everything"
        style={{
          height: 36,
          borderRadius: 10,
          backgroundColor: colors['color-surface-muted'],
          ...(focused && { borderColor: colors['color-brand'] }),
        }}
      />
    </View>
  );
}
