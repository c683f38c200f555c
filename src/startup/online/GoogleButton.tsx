import { googleSignInEnabled } from '@/client/session/googleSignIn';
import { Button } from '@/kit/controls/Button';

import type { SignIn } from './useSignIn';

export function GoogleButton({ signIn }: { signIn: SignIn }) {
  if (!googleSignInEnabled) return null;
  return (
    <Button
      variant="outline"
      label="Continue with Google"
      loading={signIn.picking}
      disabled={signIn.signingIn}
      onPress={signIn.chooseAccount}
    />
  );
}
