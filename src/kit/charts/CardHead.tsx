import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

/** The row above a card's content: its title, and at the other end what applies to the whole card. */
export function CardHead({ children }: PropsWithChildren) {
  return (
    <View
      style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', gap: 8 }}
    >
      {children}
    </View>
  );
}
