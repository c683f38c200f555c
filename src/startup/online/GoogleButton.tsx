import { View } from 'react-native';

import { googleSignInEnabled } from '@/client/session/googleSignIn';
import { Button } from '@/kit/controls/Button';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';

import type { SignIn } from './useSignIn';

export function GoogleButton({ signIn }: { signIn: SignIn }) {
  if (!googleSignInEnabled) return null;
  const { hasWorkspace, picking, signingIn, chooseAccount } = signIn;
  return (
    <View style={{ gap: SPACE.xs }}>
      <Button
        variant="outline"
        label="Continue with Google"
        loading={picking}
        disabled={!hasWorkspace || signingIn}
        onPress={chooseAccount}
      />
      {!hasWorkspace && (
        <Text size={12} color="color-text-muted" style={{ textAlign: 'center' }}>
          Enter your workspace first
        </Text>
      )}
    </View>
  );
}
