import type { PropsWithChildren } from 'react';

import { Text } from '@/kit/Text';

export function Hint({ children }: PropsWithChildren) {
  return (
    <Text size={11} color="color-text-subtle" style={{ lineHeight: 15 }}>
      {children}
    </Text>
  );
}
