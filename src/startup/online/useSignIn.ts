import { useState } from 'react';

import { googleErrorMessage, pickGoogleIdToken } from '@/client/session/googleSignIn';
import type { LoginResult } from '@/client/session/signInClient';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { dismissErrors, notify } from '@/platform/notices';

/** Signing in with a password or a Google account, and again where the account is in use on another device. */
export function useSignIn(workspace: string, email: string) {
  const { signIn, signInWithGoogle, signingIn } = useTerminalAuth();
  const [password, setPassword] = useState('');
  const [elsewhere, setElsewhere] = useState<string | null>(null);
  const [idToken, setIdToken] = useState<string | null>(null);
  const [picking, setPicking] = useState(false);

  const tell = (result: LoginResult) => {
    if (result.ok) setPassword('');
    else if (result.status === 409 || result.errorCode === 'SESSION_ACTIVE') setElsewhere(result.message);
    else notify('error', 'Sign in failed', result.message);
  };
  /** What went wrong before must not stand beside what comes now. */
  const startOver = () => {
    setElsewhere(null);
    dismissErrors();
  };
  const submit = async (force: boolean) => {
    startOver();
    if (force && idToken !== null) {
      tell(await signInWithGoogle(workspace, idToken, true));
      return;
    }
    setIdToken(null);
    tell(await signIn(workspace, email, password, force));
  };
  const signInWithAccount = async () => {
    const picked = await pickGoogleIdToken();
    if (picked === null) return;
    setIdToken(picked);
    tell(await signInWithGoogle(workspace, picked, false));
  };
  const chooseAccount = async () => {
    startOver();
    setPicking(true);
    await signInWithAccount().catch((error: unknown) =>
      notify('error', 'Google sign-in failed', googleErrorMessage(error)),
    );
    setPicking(false);
  };

  return {
    hasWorkspace: workspace.trim() !== '',
    password,
    setPassword,
    /** What the server says of another device that is signed in. */
    elsewhere,
    signingIn,
    /** A Google account is being chosen, or signed in with. */
    picking,
    submit: () => void submit(false),
    /** Ends the account's sessions on other devices. */
    submitAnyway: () => void submit(true),
    chooseAccount: () => void chooseAccount(),
  };
}

export type SignIn = ReturnType<typeof useSignIn>;
