import { find, goBack, press, type } from '../host/phone';
import { replies } from '../host/replies';

/** A device finds no server first, then signs in, and loses its session at the first page. */
export default async function signingIn(): Promise<void> {
  await press('Sign in to Quorvel');
  await find('Workspace');
  goBack();
  await press('Sign in to Quorvel');
  await type('Workspace', 'Corner-Store');
  await type('Email', 'maria@example.com');
  await type('Password', 'secret12');
  await press('Show password');
  await press('Sign in');
  await find(/^Can't reach the server at .* Check the connection and try again\.$/);

  const branches = [{ id: 3, name: 'Main', is_main: true }];
  const user = { id: 7, first_name: 'Maria', email: 'maria@example.com', is_tenant_admin: true, branches };
  replies['/auth/login'] = [409, { message: 'In use on another device.', error_code: 'SESSION_ACTIVE' }];
  await press('Sign in');
  await find('In use on another device.');
  replies['/auth/login'] = [200, { token: 't1', user }];
  // The answer to all other requests.
  replies[''] = [401, { message: 'Unauthenticated.' }];
  await press('End other sessions and continue');
  await find('Maria · maria@example.com');
  goBack();
  await type('Password', 'secret12');
  delete replies[''];
  await press('Sign in and continue');
  await find(/^Good \w+, Maria$/);
  // Nothing has answered since.
  await find(/^Offline — showing the last saved data/);
}
