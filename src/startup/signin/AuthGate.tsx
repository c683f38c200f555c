import { useContext, useState, type PropsWithChildren } from 'react';

import type { LocalUser, SessionUser } from '@/localapi/core/SessionUser';
import { peopleHere } from '@/startup/firstReads';
import { Gate } from '@/startup/Gate';
import { RestoredContext } from '@/startup/restoredContext';

import { CreateLockScreen } from './CreateLockScreen';
import { UNLOCKED_MS } from './lockTimes';
import { SessionContext } from './sessionContext';
import type { People } from './people';
import { UnlockScreen } from './UnlockScreen';
import { useAutoLock } from './useAutoLock';

type SignIn =
  | { step: 'setup' }
  /** With the user whose turn it is, when that is known. */
  | { step: 'locked'; userId?: string; restored?: boolean; people?: People }
  | { step: 'reset'; owner: LocalUser; expiresAt: number }
  | { step: 'open'; user: SessionUser; expiresAt: number };

/** Renders what lies below it only while somebody has unlocked the device, and anew for each unlock. */
export function AuthGate({ children }: PropsWithChildren) {
  const restored = useContext(RestoredContext);
  return (
    <Gate open={peopleHere.take} waiting="" failed="Failed to read who uses this device">
      {(people) => (
        <SignInSteps first={people ? { step: 'locked', restored, people } : { step: 'setup' }}>{children}</SignInSteps>
      )}
    </Gate>
  );
}

function SignInSteps({ first, children }: PropsWithChildren<{ first: SignIn }>) {
  const [signIn, setSignIn] = useState(first);
  const open = (user: SessionUser) => setSignIn({ step: 'open', user, expiresAt: Date.now() + UNLOCKED_MS });
  const reset = (owner: LocalUser) => setSignIn({ step: 'reset', owner, expiresAt: Date.now() + UNLOCKED_MS });
  const [lockNow] = useState(() => () => {
    setSignIn((now) => (now.step === 'open' ? { step: 'locked' } : now));
  });

  switch (signIn.step) {
    case 'setup':
      return <CreateLockScreen onDone={(owner) => (owner ? open(owner) : setSignIn({ step: 'locked' }))} />;
    case 'reset': {
      const { owner, expiresAt } = signIn;
      const lock = () => setSignIn({ step: 'locked', userId: owner.id });
      return <ResetScreen owner={owner} expiresAt={expiresAt} lock={lock} />;
    }
    case 'locked':
      return (
        <UnlockScreen
          firstUserId={signIn.userId}
          restored={signIn.restored}
          people={signIn.people}
          onUnlocked={open}
          onReset={reset}
        />
      );
    case 'open':
      return (
        <OpenSession user={signIn.user} expiresAt={signIn.expiresAt} lockNow={lockNow}>
          {children}
        </OpenSession>
      );
  }
}

/** Whoever finds this screen left alone could make themselves the owner: it is locked like an open device. */
function ResetScreen({ owner, expiresAt, lock }: { owner: LocalUser; expiresAt: number; lock: () => void }) {
  useAutoLock(expiresAt, lock);
  return <CreateLockScreen owner={owner} onDone={lock} />;
}

interface OpenSessionProps extends PropsWithChildren {
  user: SessionUser;
  expiresAt: number;
  lockNow: () => void;
}

function OpenSession({ user, expiresAt, lockNow, children }: OpenSessionProps) {
  useAutoLock(expiresAt, lockNow);
  return <SessionContext value={{ user, lockNow }}>{children}</SessionContext>;
}
