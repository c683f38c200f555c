import { Children, type PropsWithChildren } from 'react';
import { PixelRatio, View } from 'react-native';

import { useWideForm } from '@/kit/form/useWideForm';
import { useShellLayout } from '@/kit/shellLayout';

interface PairProps extends PropsWithChildren {
  /** For short values: keeps them side by side on phones too, unless letters are very large. */
  short?: boolean;
}

/** Its two children stand side by side on tablets, one under the other on phones. */
export function Pair({ short = false, children }: PairProps) {
  const { tablet } = useShellLayout();
  const wide = useWideForm();
  const beside = tablet || wide || short;
  return (
    <View style={{ flexDirection: beside ? 'row' : 'column', flexWrap: beside ? 'wrap' : 'nowrap', gap: 14 }}>
      {Children.map(children, (child) => (
        <View style={beside && { flex: 1, minWidth: 115 * PixelRatio.getFontScale() }}>{child}</View>
      ))}
    </View>
  );
}
