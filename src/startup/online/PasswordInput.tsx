import Eye from 'lucide-react-native/icons/eye';
import EyeOff from 'lucide-react-native/icons/eye-off';
import { useState } from 'react';
import { View } from 'react-native';

import { SecretField, type SecretFieldProps } from '@/kit/fields/SecretField';
import { Tappable } from '@/kit/Tappable';
import { useThemeColor } from '@/kit/theme/tokens';

/** The password of an account, which a password manager may fill in and its owner may look at. */
export function PasswordInput(props: SecretFieldProps) {
  const muted = useThemeColor('color-text-muted');
  const [shown, setShown] = useState(false);
  const Icon = shown ? EyeOff : Eye;
  return (
    <View style={{ justifyContent: 'center' }}>
      <SecretField
        account
        large
        method="password"
        autoComplete="current-password"
        importantForAutofill="yes"
        secureTextEntry={!shown}
        {...props}
        style={{ paddingRight: 52 }}
      />
      <Tappable
        accessibilityLabel={shown ? 'Hide password' : 'Show password'}
        onPress={() => setShown(!shown)}
        style={{
          position: 'absolute',
          right: 2,
          width: 44,
          height: 44,
          alignItems: 'center',
          justifyContent: 'center',
        }}
      >
        <Icon size={20} color={muted} />
      </Tappable>
    </View>
  );
}
