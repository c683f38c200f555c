import { View } from 'react-native';

import { useThemeColor } from '@/kit/theme/tokens';
import { SIG_H, SIG_W } from '@/rules/signaturePath';

import { PAPER, SignatureInk } from './SignatureInk';

/** A stored signature. */
export function SignatureView({ d, label = 'Customer signature' }: { d: string; label?: string }) {
  const border = useThemeColor('color-border');
  return (
    <View
      accessible
      role="img"
      accessibilityLabel={label}
      style={{
        aspectRatio: SIG_W / SIG_H,
        borderRadius: 12,
        borderWidth: 1,
        borderColor: border,
        backgroundColor: PAPER,
      }}
    >
      <SignatureInk paths={[d]} />
    </View>
  );
}
