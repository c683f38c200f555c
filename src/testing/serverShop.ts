import { api } from '@/client/http/api';
import { getSessionUser } from '@/localapi/people/users';
import { setActiveMode } from '@/rules/activeMode';

import { createServerAdapter } from './server/createServerAdapter';
import { findAccount, openWorkspace } from './server/workspaces';
import type { Shop } from './shop';

interface ServerShop extends Pick<Shop, 'api' | 'db'> {
  as(email: string): Promise<void>;
  close(): void;
}

let shops = 0;

/** A new workspace in online mode whose owner is signed in: the shared client, answered as by a server. */
export async function openServerShop(kind = 'test'): Promise<ServerShop> {
  shops += 1;
  const workspace = await openWorkspace(`${kind}-${shops}`);
  const { db } = workspace;
  const before = api.defaults.adapter;
  let userId: string | null = null;
  const as = async (email: string) => {
    userId = await findAccount(workspace, email);
  };
  await as('owner@example.com');
  setActiveMode('online');
  api.defaults.adapter = createServerAdapter(db, () => getSessionUser(db, userId ?? ''));
  return {
    api,
    db,
    as,
    close() {
      setActiveMode(null);
      api.defaults.adapter = before;
    },
  };
}
