import { usePathname, useRouter } from 'expo-router';
import { useEffect, useRef, type PropsWithChildren } from 'react';

import { createKvPersister } from '@/client/cache/createKvPersister';
import { PersistedCacheProvider } from '@/client/cache/PersistedCacheProvider';
import { queryClient } from '@/client/cache/queryClient';
import { getOfflineStack } from '@/client/register/offlineStack';
import { ownerOf } from '@/client/session/ownerOf';
import { shopOf } from '@/client/session/shopOf';
import { useTerminalAuth, type TerminalAuth } from '@/client/session/useTerminalAuth';
import { LayerHost } from '@/kit/sheets/LayerHost';
import { Gate } from '@/startup/Gate';
import { workHere } from '@/startup/workHere';

import { SessionExpiredSheet } from './SessionExpiredSheet';

const LOGIN = '/online/login';

const persister = createKvPersister(async () => (await getOfflineStack()).store);

/** Shows the app of online mode to people who are signed in. */
export function OnlineGate({ children }: PropsWithChildren) {
  return (
    <Gate open={() => Promise.all([useTerminalAuth.getState().hydrate(), workHere()])} waiting="Starting…">
      {() => <Session>{children}</Session>}
    </Gate>
  );
}

function Session({ children }: PropsWithChildren) {
  const shop = useTerminalAuth(shopOf);
  const owner = useTerminalAuth(ownerOf);
  useRightPage();
  useEffect(() => {
    if (!useTerminalAuth.getState().user) forgetResults();
    return useTerminalAuth.subscribe(followSession);
  }, []);
  return (
    <PersistedCacheProvider persister={persister} buster={shop}>
      {/* Anew for each person: nothing stays open of the one before, and no page can ask to be kept. */}
      <LayerHost key={owner}>
        {children}
        <SessionExpiredSheet />
      </LayerHost>
    </PersistedCacheProvider>
  );
}

function followSession(session: TerminalAuth, before: TerminalAuth): void {
  if (ownerOf(session) !== ownerOf(before)) forgetResults();
  // Moved to another branch meanwhile: nothing that was read at the one before counts there.
  else if (session.token && session.branchId !== before.branchId) void queryClient.resetQueries();
  else if (before.sessionExpired && session.token) void queryClient.invalidateQueries();
}

function forgetResults(): void {
  queryClient.clear();
  persister.removeClient().catch(() => {});
}

/**
 * Signed-out people see the sign-in page, and signed-in people all others. Somebody other than the owner of an expired
 * session doesn't continue on that person's page.
 */
function useRightPage(): void {
  const router = useRouter();
  const path = usePathname();
  const signedIn = useTerminalAuth(({ token }) => token !== null);
  const expired = useTerminalAuth(({ sessionExpired }) => sessionExpired);
  const owner = useTerminalAuth(ownerOf);
  const pagesOf = useRef(owner);
  useEffect(() => {
    if (expired) return;
    const isAnother = signedIn && pagesOf.current !== '' && pagesOf.current !== owner;
    pagesOf.current = owner;
    if (!isAnother && signedIn === (path.startsWith('/online') && path !== LOGIN)) return;
    if (!signedIn && path === LOGIN) return;
    if (router.canDismiss()) router.dismissAll();
    router.replace(signedIn ? '/online/dashboard' : LOGIN);
  }, [router, path, signedIn, expired, owner]);
}
