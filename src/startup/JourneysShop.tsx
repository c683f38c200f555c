import { useEffect, type PropsWithChildren } from 'react';

import { api } from '@/client/http/api';
import type { AppDb } from '@/devicedb/AppDb';
import { useDb } from '@/devicedb/dbContext';
import { installLocalBackend } from '@/localapi/installLocalBackend';
import { createUser, listUsers } from '@/localapi/people/users';
import { ROLE_OWNER } from '@/rules/permissions';

declare global {
  /** Only in builds made with EXPO_PUBLIC_GALLERY=1: journeys and measurements fill their shop through it. */
  var shopApi: typeof api | undefined;
}

/** Stands in for signing in: the backend answers an owner, whom the first start makes. */
export function JourneysShop({ children }: PropsWithChildren) {
  const db = useDb();
  useEffect(() => {
    const installed = findOwner(db).then((owner) => {
      const uninstall = installLocalBackend(db, () => owner, api);
      globalThis.shopApi = api;
      return uninstall;
    });
    return () => {
      globalThis.shopApi = undefined;
      void installed.then((uninstall) => uninstall());
    };
  }, [db]);
  return children;
}

async function findOwner(db: AppDb): Promise<{ id: string }> {
  const users = await listUsers(db);
  return (
    users.find(({ roleId }) => roleId === ROLE_OWNER) ??
    createUser(db, { name: 'Owner', roleId: ROLE_OWNER, method: 'pin', secret: '1234', actor: 'bootstrap' })
  );
}
