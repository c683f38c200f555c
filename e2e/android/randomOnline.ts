import { nativeNow } from './host/engine';
import { find, goBack, press, startApp, texts, type, wait } from './host/phone';
import { line, type Fate } from './host/server';
import { leaveApp, returnToApp } from './host/timers';
import { any, pressAtRandom } from './randomPresses';
import { onPhone } from './shop';

const STARTING_MS = 5000;
const GREETING = /^Good \w+, /;
const AGAIN = 'End other sessions and continue';

/** What happens to one request in thirty. */
const FATES: Fate[] = [
  'cut',
  'lost',
  'silent',
  [200, 'no reply of ours'],
  [200, '{"data":[]}'],
  [401, '{"message":"Unauthenticated."}'],
  [403, '{"message":"This action is unauthorized."}'],
  [404, '{"message":"Not found."}'],
  [409, '{"message":"Conflict."}'],
  [422, '{"message":"The given data was invalid.","errors":{"name":["Is taken."]}}'],
  [500, '{"message":"Server Error"}'],
  [503, ''],
];

/**
 * The same with a server (`npm run server`), while the connection drops and comes back, and the app is left and closed.
 */
export default async function randomOnline(): Promise<void> {
  line.open = true;
  await press('Sign in to Quorvel');
  await type('Workspace', `sample-${Math.random().toString(36).slice(2)}`);
  await type('Email', Math.random() < 0.5 ? 'owner@example.com' : 'cashier@example.com');
  await type('Password', 'secret12');
  await press('Sign in');
  await press(onPhone ? 'Register' : 'Point of Sale');
  await press(/POS Terminal/);
  await press('Open shift');
  await find('Search or scan barcode');

  const began = nativeNow();
  line.fateOf = (url) => {
    if (url.includes('/auth/')) return 'answered';
    const isDown = (nativeNow() - began) % 45_000 > 30_000;
    if (isDown) return Math.random() < 0.9 ? 'cut' : 'silent';
    return Math.random() < 0.03 ? (any(FATES) ?? 'cut') : 'answered';
  };
  let turns = 0;
  await pressAtRandom(async () => {
    turns += 1;
    if (texts().includes('You were signed out')) {
      await type('Password', 'secret12');
      await press(texts().includes(AGAIN) ? AGAIN : 'Sign in and continue');
      await wait(500);
    } else if (turns % 250 === 0) {
      await startAgain();
    } else if (turns % 60 === 0) {
      leaveApp();
      returnToApp();
    }
  });

  line.fateOf = () => 'answered';
  await startAgain();
  await press(onPhone ? 'Register' : 'Point of Sale');
  await press(/POS Terminal/);
  await find('Search or scan barcode');
}

/** What somebody was typing comes back, too, and is in the way of the dashboard. */
async function startAgain(): Promise<void> {
  startApp();
  await wait(STARTING_MS);
  for (let pages = 0; pages < 5 && !texts().some((text) => GREETING.test(text)); pages += 1) {
    if (texts().includes('Discard and leave')) await press('Discard and leave');
    else goBack();
    await wait(500);
  }
  await find(GREETING);
}
