import { expect, test } from 'vitest';

import { roleModuleGate } from '@/client/admin/roles';
import { readAuthUser } from '@/client/session/readAuthUser';
import { LOCAL_CATALOG } from '@/rules/permissions';

import { signIn } from './sessions';
import { openWorkspace, PASSWORD } from './workspaces';

test('an owner can give others every right that this server knows', async () => {
  const account = { email: 'owner@example.com', password: PASSWORD };
  const [, reply] = await signIn(await openWorkspace('rights'), JSON.stringify(account));
  const isOffered = roleModuleGate(readAuthUser((reply as { user: unknown }).user));
  expect(LOCAL_CATALOG.filter((name) => !isOffered(name))).toEqual([]);
});
