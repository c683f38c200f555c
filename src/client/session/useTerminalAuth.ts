import { create } from 'zustand';

import { isLocalBackend } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/records/AuthUser';
import { applyDisplayPrefs } from '@/rules/displayPrefs';

/** The point-of-sale terminal that this device uses. */
export interface TerminalRef {
  id: string;
  name: string;
  code: string | null;
}

export interface TerminalAuth {
  /** The stored session has been read, or the local identity has been set. */
  hydrated: boolean;
  token: string | null;
  tenant: string | null;
  branchId: string | null;
  terminal: TerminalRef | null;
  user: AuthUser | null;
  signingIn: boolean;
  /** The server refused the current token. */
  sessionExpired: boolean;
  signOut: () => Promise<void>;
  endSession: () => void;
  expireSession: () => void;
  /** Remembers the terminal that the register chose. */
  setTerminal: (terminal: TerminalRef | null) => void;
}

type Lock = () => void | Promise<void>;

let lock: Lock | null = null;

/** In local mode this function takes the place of signing out, ending and expiring the session. */
export function setLocalLockHandler(handler: Lock | null): void {
  lock = handler;
}

/** Who is signed in, to which workspace and branch, and at which terminal. */
export const useTerminalAuth = create<TerminalAuth>()((set, get) => {
  const leave = (state: Partial<TerminalAuth>) => (isLocalBackend() ? lock?.() : set(state));
  const endSession = () => leave({ token: null, user: null, sessionExpired: false });
  return {
    hydrated: false,
    token: null,
    tenant: null,
    branchId: null,
    terminal: null,
    user: null,
    signingIn: false,
    sessionExpired: false,
    signOut: async () => endSession(),
    endSession,
    expireSession: () => leave(get().token ? { token: null, sessionExpired: true } : {}),
    setTerminal: (terminal) => {
      if (terminal?.id !== get().terminal?.id) set({ terminal });
    },
  };
});

useTerminalAuth.subscribe(({ user }, { user: before }) => {
  const preferences = user?.tenant.preferences;
  if (preferences !== before?.tenant.preferences) applyDisplayPrefs(preferences);
});
