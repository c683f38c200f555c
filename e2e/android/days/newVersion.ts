import { find, findOpened, press, type } from '../host/phone';
import { replies } from '../host/replies';
import { onPhone, startShop } from '../shop';

/**
 * A newer package is offered before anything else, fails once, is installed, and is offered again on the lock screen.
 */
export default async function newVersion(): Promise<void> {
  const notes = 'Reports open faster.';
  const url = 'https://updates.example.com/app.apk';
  replies['/mobile-updates/latest.json'] = [200, { versionCode: 2, version: '2.1', url, notes }];
  await find(notes);
  await press('Update to 2.1');
  await find('Update failed');
  replies[url] = [200, 'the package'];
  await press('Update to 2.1');
  await findOpened(/^content:.*QuorvelMobile-2\.apk$/);
  await press('Not now');

  await startShop();
  await press('Notifications, 1 new');
  await press('New app version 2.1');
  await find('Update to 2.1');
  if (onPhone) await press('Dashboard');
  await press('Account');
  await press('Log out');
  await press('Sign out');
  await find('Update to 2.1');
  await type('PIN', '1234');
  await press('Sign in');
  await find('Quick Actions');
}
