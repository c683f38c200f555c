/*
 * Draws a tappable label with a chevron that turns when open, and puts the children beneath it
 * while open is true.
 */
import ChevronRight from 'lucide-react-native/icons/chevron-right';
import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { Tappable } from '@/kit/Tappable';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';

interface DisclosureProps extends PropsWithChildren {
  label: string;
  /**
   * Held by the caller, since nothing here remembers it; onPress has to flip it.
   */
  open: boolean;
  onPress: () => void;
}

/** Unfolds fields that few products need. */
export function Disclosure({ label, open, onPress, children }: DisclosureProps) {
  const colors = useThemeColors();
  // Closed children are unmounted, not hidden, so state kept inside them is lost on folding.
  // Values meant to survive belong in the caller's form.
  return (
    <>
      <Tappable
        accessibilityRole="button"
        aria-expanded={open}
        hitSlop={8}
        onPress={onPress}
        style={{ minHeight: 28, flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', gap: 4 }}
      >
        <View style={{ transform: [{ rotate: open ? '90deg' : '0deg' }] }}>
          <ChevronRight size={15} color={colors['color-brand-strong']} />
        </View>
        <Text size={12.5} weight="semibold" color="color-brand-strong" style={{ flexShrink: 1 }}>
          {label}
        </Text>
      </Tappable>
      {open && children}
    </>
  );
}
