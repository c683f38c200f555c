import { create } from 'zustand';

import { isLocalBackend } from '@/rules/activeMode';
import type { AuthUser } from '@/rules/AuthUser';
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
  expireSession: () => void;
}

let lock: (() => void) | null = null;

/** In local mode this function takes the place of signing out, ending and expiring the session. */
export function setLocalLockHandler(handler: (() => void) | null): void {
  lock = handler;
}

/** Who is signed in, to which workspace and branch, and at which terminal. */
export const useTerminalAuth = create<TerminalAuth>()((set, get) => ({
  hydrated: false,
  token: null,
  tenant: null,
  branchId: null,
  terminal: null,
  user: null,
  signingIn: false,
  sessionExpired: false,
  expireSession: () => {
    if (isLocalBackend()) lock?.();
    else if (get().token) set({ token: null, sessionExpired: true });
  },
}));

useTerminalAuth.subscribe(({ user }, { user: before }) => {
  const preferences = user?.tenant.preferences;
  if (preferences !== before?.tenant.preferences) applyDisplayPrefs(preferences);
});
