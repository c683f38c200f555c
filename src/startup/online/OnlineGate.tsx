import { usePathname, useRouter } from 'expo-router';
import { useEffect, type PropsWithChildren } from 'react';

import { createKvPersister } from '@/client/cache/createKvPersister';
import { PersistedCacheProvider } from '@/client/cache/PersistedCacheProvider';
import { queryClient } from '@/client/cache/queryClient';
import { getOfflineStack } from '@/client/register/offlineStack';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { CenteredPage } from '@/kit/CenteredPage';
import { LoadingState } from '@/kit/LoadingState';
import { LayerHost } from '@/kit/sheets/LayerHost';

const LOGIN = '/online/login';

const persister = createKvPersister(async () => (await getOfflineStack()).store);

/** Opens the app of online mode to whoever is signed in. */
export function OnlineGate({ children }: PropsWithChildren) {
  const hydrated = useTerminalAuth((session) => session.hydrated);
  useEffect(() => void useTerminalAuth.getState().hydrate(), []);
  if (hydrated) return <Session>{children}</Session>;
  return (
    <CenteredPage>
      <LoadingState label="Starting…" />
    </CenteredPage>
  );
}

function Session({ children }: PropsWithChildren) {
  const tenant = useTerminalAuth((session) => session.tenant);
  const branchId = useTerminalAuth((session) => session.branchId);
  const signedOut = useTerminalAuth(({ token, sessionExpired }) => token === null && !sessionExpired);
  useRightPage();
  useEffect(() => {
    if (!signedOut) return;
    queryClient.clear();
    persister.removeClient().catch(() => {});
  }, [signedOut]);
  return (
    <PersistedCacheProvider persister={persister} buster={`${tenant ?? ''}:${branchId ?? ''}`}>
      <LayerHost>{children}</LayerHost>
    </PersistedCacheProvider>
  );
}

/** The sign-in page is for whoever is signed out, and all others are for whoever is signed in. */
function useRightPage(): void {
  const router = useRouter();
  const path = usePathname();
  const signedIn = useTerminalAuth(({ token }) => token !== null);
  const expired = useTerminalAuth(({ sessionExpired }) => sessionExpired);
  useEffect(() => {
    if (expired || signedIn === (path.startsWith('/online') && path !== LOGIN)) return;
    if (!signedIn && path === LOGIN) return;
    if (router.canDismiss()) router.dismissAll();
    router.replace(signedIn ? '/online/dashboard' : LOGIN);
  }, [router, path, signedIn, expired]);
}
