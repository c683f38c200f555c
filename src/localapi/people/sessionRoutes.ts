import { getStoreSettings } from '@/devicedb/storeSettings';
import { readTenant } from '@/devicedb/tenant';
import { signedIn } from '@/localapi/core/guards';
import { trimmed } from '@/localapi/core/params';
import { invalid } from '@/localapi/core/replies';
import type { RouteContext, Router } from '@/localapi/core/Router';

import { toAuthUser } from './localIdentity';
import { verifyUserLogin } from './secretChecks';
import { secretProblem, secretText } from './secrets';
import { findUser, freeUserName, setUserSecret, updateUserTx } from './users';
import { visibleName } from './visibleName';

export function registerSession(router: Router): void {
  router.get('/auth/me', showMe);
  router.post('/auth/logout', logOut);
  router.put('/auth/profile/name', changeOwnName);
  router.put('/auth/profile/password', changeOwnSecret);
}

async function showMe(context: RouteContext) {
  const user = signedIn(context);
  return { user: toAuthUser(user, await getStoreSettings(context.db), await readTenant(context.db)) };
}

/** On a local device, signing out is locking, which needs no request. */
function logOut() {
  return { message: 'Signed out.' };
}

async function changeOwnName(context: RouteContext) {
  const { id } = signedIn(context);
  const firstName = trimmed(context.body.first_name);
  const lastName = trimmed(context.body.last_name) ?? '';
  if (!firstName || !visibleName(firstName)) invalid('first_name', 'The first name field is required.');
  await context.db.transaction(async (tx) => {
    const user = await findUser(tx, id);
    const name = await freeUserName(tx, `${firstName} ${lastName}`.trim(), user);
    await updateUserTx(tx, user, { name: name ?? invalid('first_name', 'The name has already been taken.') });
  });
  return { message: 'Name updated successfully.', user: { first_name: firstName, last_name: lastName } };
}

async function changeOwnSecret(context: RouteContext) {
  const { id, secretMethod } = signedIn(context);
  const { current_password, password, password_confirmation } = context.body;
  if (!(await verifyUserLogin(context.db, id, secretText(current_password)))) {
    invalid('current_password', 'Current password is incorrect.');
  }
  const secret = secretText(password);
  const problem = secretProblem(secretMethod, trimmed(secret) ? secret : '');
  if (problem) invalid('password', problem);
  if (secret !== password_confirmation) invalid('password', 'The password confirmation does not match.');
  await setUserSecret(context.db, id, secretMethod, secret, { actor: 'bootstrap' });
  return { message: 'Password updated successfully.' };
}
