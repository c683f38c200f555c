import { Children, type PropsWithChildren } from 'react';
import { View } from 'react-native';

import { useShellLayout } from '@/kit/shellLayout';

interface PairProps extends PropsWithChildren {
  /** For short values: side by side on phones too. */
  short?: boolean;
}

/** Its two children stand side by side on tablets, one under the other on phones. */
export function Pair({ short = false, children }: PairProps) {
  const { tablet } = useShellLayout();
  const beside = tablet || short;
  return (
    <View style={{ flexDirection: beside ? 'row' : 'column', gap: 14 }}>
      {Children.map(children, (child) => (
        <View style={beside && { flex: 1 }}>{child}</View>
      ))}
    </View>
  );
}
