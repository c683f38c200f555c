import type { AxiosInstance } from 'axios';

import type { AppDb } from '@/devicedb/AppDb';
import { createAdapter } from '@/localapi/core/adapter';
import { Router } from '@/localapi/core/Router';
import { getSessionUser } from '@/localapi/people/users';

import { registerAll } from './registerAll';

/**
 * Makes the backend inside the app answer the client's requests. Call the result to undo that. The user is read again
 * for every request, so that a changed role or a deactivation applies at once.
 */
export function installLocalBackend(
  db: AppDb,
  getUser: () => { id: string } | null,
  client: AxiosInstance,
): () => void {
  const before = client.defaults.adapter;
  client.defaults.adapter = createAdapter(db, registerAll(new Router()), async () => {
    const unlocked = getUser();
    const user = unlocked && (await getSessionUser(db, unlocked.id));
    return user?.isActive ? user : null;
  });
  return () => {
    client.defaults.adapter = before;
  };
}
