import { Children, type PropsWithChildren } from 'react';
import { View } from 'react-native';

import { useShellLayout } from '@/kit/shellLayout';

/** Its two children stand side by side on tablets, one under the other on phones. */
export function Pair({ children }: PropsWithChildren) {
  const { tablet } = useShellLayout();
  return (
    <View style={{ flexDirection: tablet ? 'row' : 'column', gap: 14 }}>
      {Children.map(children, (child) => (
        <View style={tablet && { flex: 1 }}>{child}</View>
      ))}
    </View>
  );
}
