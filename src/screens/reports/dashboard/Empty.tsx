import { View } from 'react-native';

import { Text } from '@/kit/Text';

/** Stands in a card that has nothing to list. */
export function Empty({ children }: { children: string }) {
  return (
    <View style={{ flexGrow: 1, minHeight: 56, justifyContent: 'center', padding: 8 }}>
      <Text size={13} color="color-text-muted" style={{ textAlign: 'center' }}>
        {children}
      </Text>
    </View>
  );
}
