import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

/** The row over a card's content: what it is about, and at the other end what belongs to all of it. */
export function CardHead({ children }: PropsWithChildren) {
  return (
    <View
      style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between', gap: 8 }}
    >
      {children}
    </View>
  );
}
