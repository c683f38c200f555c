import { createContext, useContext } from 'react';

import type { SessionUser } from '@/localapi/core/SessionUser';

interface Session {
  /** As the sign-in found them. */
  user: SessionUser;
  lockNow: () => void;
}

export const SessionContext = createContext<Session | null>(null);

export function useSession(): Session {
  const session = useContext(SessionContext);
  if (!session) throw new Error('useSession() used outside AuthGate');
  return session;
}
