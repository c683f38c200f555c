import { create } from 'zustand';

import { tellPerson } from '@/platform/rememberAsker';
import { isLocalBackend } from '@/rules/activeMode';
import { applyDisplayPrefs } from '@/rules/displayPrefs';

import { ownerOf } from './ownerOf';
import { defaultBranchId } from './readAuthUser';
import { refusedLogin, requestSession, requestSignOut, type Credentials, type LoginResult } from './signInClient';
import {
  clearAll,
  clearSession,
  clearToken,
  NOBODY,
  readAuthState,
  saveSession,
  saveTerminal,
  saveUser,
  type AuthState,
  type TerminalRef,
} from './storedSession';

export interface TerminalAuth extends AuthState {
  /** Whether the stored session has been read, or the local identity has been set. */
  hydrated: boolean;
  signingIn: boolean;
  /** The server refused the current token. */
  sessionExpired: boolean;
  hydrate: () => Promise<void>;
  /** `force` ends the account's sessions on other devices. */
  signIn: (workspace: string, email: string, password: string, force: boolean) => Promise<LoginResult>;
  signInWithGoogle: (workspace: string, credential: string, force: boolean) => Promise<LoginResult>;
  signOut: () => Promise<void>;
  endSession: () => void;
  expireSession: () => void;
  /** Remembers the terminal that the register chose. */
  setTerminal: (terminal: TerminalRef | null) => void;
  /** Signs out, and forgets where this device was at work. */
  wipe: () => Promise<void>;
}

type Lock = () => void | Promise<void>;

const SIGNED_OUT = { token: null, user: null, sessionExpired: false };

let lock: Lock | null = null;

/** In local mode, this function is called instead of signing out, ending or expiring the session. */
export function setLocalLockHandler(handler: Lock | null): void {
  lock = handler;
}

function leave(end: () => void): void {
  if (isLocalBackend()) void lock?.();
  else end();
}

/** Who is signed in, to which workspace and branch, and at which terminal. */
export const useTerminalAuth = create<TerminalAuth>()((set, get) => {
  /** Signing out doesn't wait for the server. The next sign-in does, or it would count as another device. */
  let signingOut: Promise<void> | undefined;

  /** Two quick taps are one sign-in: the server would take the second for another device. */
  let entering: Promise<LoginResult> | undefined;

  function enterOnce(workspace: string, credentials: Credentials, force: boolean): Promise<LoginResult> {
    entering ??= enter(workspace, credentials, force).finally(() => {
      entering = undefined;
    });
    return entering;
  }

  async function enter(workspace: string, credentials: Credentials, force: boolean): Promise<LoginResult> {
    const tenant = workspace.trim().toLowerCase();
    set({ signingIn: true });
    try {
      await signingOut;
      const { token, user } = await requestSession(tenant, credentials, force);
      const branchId = defaultBranchId(user);
      const terminal = get().tenant === tenant ? get().terminal : null;
      try {
        await saveSession({ token, tenant, branchId, terminal, user });
      } catch (error) {
        // Otherwise the server would take the next try for a second device.
        requestSignOut(token, tenant).catch(() => {});
        throw error;
      }
      set({ token, user, tenant, branchId, terminal, sessionExpired: false });
      return { ok: true };
    } catch (error) {
      return refusedLogin(error);
    } finally {
      set({ signingIn: false });
    }
  }

  return {
    ...NOBODY,
    hydrated: false,
    signingIn: false,
    sessionExpired: false,

    async hydrate() {
      // A store that can't be read leaves nobody signed in.
      const stored = await readAuthState().catch(() => NOBODY);
      // Half a session counts as none: a token without its user, or the user of an expired one.
      const session = stored.token && stored.user ? {} : SIGNED_OUT;
      set({ ...stored, ...session, hydrated: true });
    },
    signIn: (workspace, email, password, force) => enterOnce(workspace, { email: email.trim(), password }, force),
    signInWithGoogle: (workspace, credential, force) => enterOnce(workspace, { credential }, force),

    async signOut() {
      const { token, tenant } = get();
      if (isLocalBackend()) {
        await lock?.();
        return;
      }
      set(SIGNED_OUT);
      if (token) signingOut = requestSignOut(token, tenant).catch(() => {});
      await clearSession().catch(() => {});
    },
    endSession: () =>
      leave(() => {
        clearSession().catch(() => {});
        set(SIGNED_OUT);
      }),
    expireSession: () =>
      leave(() => {
        if (!get().token) return;
        clearToken().catch(() => {});
        set({ token: null, sessionExpired: true });
      }),
    setTerminal(terminal) {
      if (terminal?.id === get().terminal?.id) return;
      if (!isLocalBackend()) saveTerminal(terminal).catch(() => {});
      set({ terminal });
    },
    async wipe() {
      await get().signOut();
      await clearAll();
      set({ tenant: null, branchId: null, terminal: null });
    },
  };
});

useTerminalAuth.subscribe((session, { user: before }) => {
  const { user, token } = session;
  tellPerson(ownerOf(session));
  const preferences = user?.tenant.preferences;
  if (preferences !== before?.tenant.preferences) applyDisplayPrefs(preferences);
  // A changed name or currency holds at the next start too.
  if (user && before && token && user !== before && !isLocalBackend()) saveUser(user).catch(() => {});
});
