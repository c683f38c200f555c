import { createContext, useContext } from 'react';

/** The person who has unlocked the device in local mode. An owner's only permission is "*". */
export interface UnlockedUser {
  id: string;
  name: string;
  roleId: string;
  roleName: string;
  secretMethod: 'pin' | 'password';
  permissions: readonly string[];
}

export interface LocalSession {
  user: UnlockedUser;
  lockNow: () => void;
}

export const LocalSessionContext = createContext<LocalSession | null>(null);

export function useLocalSession(): LocalSession {
  const session = useContext(LocalSessionContext);
  if (!session) throw new Error('useLocalSession() used outside LocalSessionBridge');
  return session;
}
