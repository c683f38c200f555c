import { afterEach, beforeEach, expect, test, vi } from 'vitest';

import { getKv, setKv } from '@/devicedb/kv';
import { openShop, type Shop } from '@/testing/shop';
import { addStaff } from '@/testing/staff';

import { setUserSecret } from './users';

let shop: Shop;
let ana: { id: string };
let ran = 0;
let findApprover: typeof import('./approvers').findApprover;
let LockedOutError: typeof import('./throttle').LockedOutError;
let verifyUserLogin: typeof import('./secretChecks').verifyUserLogin;

beforeEach(async () => {
  shop = await openShop();
  ana = await addStaff(shop.db, 'Ana', 'role_cashier', '2222');
  vi.spyOn(performance, 'now').mockImplementation(() => ran);
  await restart();
});
afterEach(async () => {
  vi.restoreAllMocks();
  await shop.close();
});

/** Starts the app again. */
async function restart(): Promise<void> {
  ran = 0;
  vi.resetModules();
  ({ findApprover } = await import('./approvers'));
  ({ LockedOutError } = await import('./throttle'));
  ({ verifyUserLogin } = await import('./secretChecks'));
}

const START = Date.parse('2026-03-02T09:00:00+08:00');

/** Lets the app run until it has done so for this time. */
function after(seconds: number): void {
  ran = seconds * 1000;
  shop.at(new Date(START + ran).toISOString());
}

const logIn = (secret: string) => verifyUserLogin(shop.db, ana.id, secret);
const attempts = async () => JSON.parse((await getKv(shop.db, `auth_throttle:login:${ana.id}`)) ?? 'null');

test('each failure from the fifth on locks for longer, and a correct secret resets the count', async () => {
  let now = 0;
  for (const lock of [0, 0, 0, 0, 30, 60, 120, 240, 480, 900, 900]) {
    expect(await logIn('0000')).toBeNull();
    if (lock === 0) continue;
    now += lock - 0.5;
    after(now);
    await expect(logIn('2222')).rejects.toMatchObject({
      retryAfterSec: 1,
      message: 'Too many attempts, try again in 1s.',
    });
    now += 0.5;
    after(now);
  }
  expect(await attempts()).toMatchObject({ fails: 11 });
  expect(await logIn('2222')).toMatchObject({ id: ana.id, roleName: 'Cashier' });
  expect(await logIn('0000')).toBeNull();
  expect(await attempts()).toMatchObject({ fails: 1, until: 0 });
});

test('of many attempts at the same time every failure counts, and none gets past the lock', async () => {
  const guesses = ['0000', '0001', '0002', '0003', '0004', '2222', '0005'];
  const outcomes = await Promise.allSettled(guesses.map((guess) => logIn(guess)));
  expect(outcomes.map((outcome) => (outcome.status === 'fulfilled' ? outcome.value : 'locked out'))).toEqual([
    ...Array.from({ length: 5 }, () => null),
    'locked out',
    'locked out',
  ]);
  expect(await attempts()).toMatchObject({ fails: 5, until: START + 30_000 });
});

test('a user with a new secret can sign in with it at once', async () => {
  for (let time = 0; time < 5; time += 1) await logIn('0000');
  await expect(logIn('2222')).rejects.toThrow(LockedOutError);
  await setUserSecret(shop.db, ana.id, 'password', ' with blanks ', { actor: 'bootstrap' });
  expect(await logIn('with blanks')).toBeNull();
  expect(await logIn(' with blanks ')).toMatchObject({ secretMethod: 'password' });
});

test('a lock passes while the device sleeps, and lasts at most 15 minutes more if its clock is set back', async () => {
  for (let time = 0; time < 5; time += 1) await logIn('0000');
  shop.at('2026-03-02T09:00:29+08:00');
  await expect(logIn('2222')).rejects.toMatchObject({ retryAfterSec: 1 });
  shop.at('2025-03-02T09:00:00+08:00');
  await expect(logIn('2222')).rejects.toMatchObject({ retryAfterSec: 900 });
  shop.at('2025-03-02T09:15:00+08:00');
  expect(await logIn('2222')).toMatchObject({ id: ana.id });
});

const DAY = 86_400_000;
test.each([
  { what: 'sets the clock forward', clock: [DAY], restarts: false, guesses: 1 },
  { what: 'sets the clock forward and starts the app again', clock: [DAY], restarts: true, guesses: 1 },
  { what: 'sets the clock forward and back', clock: [DAY, -DAY], restarts: false, guesses: 0 },
  { what: 'sets the clock back', clock: [-DAY], restarts: false, guesses: 0 },
  { what: 'sets the clock back and starts the app again', clock: [-DAY], restarts: true, guesses: 0 },
  { what: 'starts the app again', clock: [], restarts: true, guesses: 0 },
])('who $what gets $guesses more guesses each time', async ({ clock, restarts, guesses }) => {
  for (const guess of [() => logIn('0000'), () => findApprover(shop.db, '0000', 'orders.cancel')]) {
    const countGuesses = async () => {
      for (let count = 0; ; count += 1) if (await guess().then(Boolean, () => true)) return count;
    };
    expect(await countGuesses()).toBe(5);
    for (let round = 0; round < 9; round += 1) {
      for (const change of clock) shop.at(new Date(Date.now() + change).toISOString());
      if (restarts) await restart();
      expect(await countGuesses()).toBe(guesses);
    }
  }
});

test('a manager can’t guess the owner’s PIN between approvals of their own', async () => {
  await addStaff(shop.db, 'Max', 'role_manager', '5555');
  const approve = (pin: string) => findApprover(shop.db, pin, 'orders.cancel');
  for (const guess of ['0001', '0002', '0003', '0004', '0005']) {
    expect(await approve('5555')).toMatchObject({ name: 'Max' });
    expect(await approve(guess)).toBeNull();
  }
  await expect(approve('5555')).rejects.toThrow('Too many attempts, try again in 30s.');
  after(31);
  expect(await approve('5555')).toMatchObject({ name: 'Max' });
  expect(await approve('0006')).toBeNull();
  await expect(approve('5555')).rejects.toThrow('Too many attempts, try again in 60s.');

  // An hour later, two of the six failures still count.
  after(31 + 3600);
  for (const guess of ['0007', '0008']) expect(await approve(guess)).toBeNull();
  expect(await approve('5555')).toMatchObject({ name: 'Max' });
  expect(await approve('0009')).toBeNull();
  await expect(approve('5555')).rejects.toThrow('Too many attempts, try again in 30s.');
});

test('somebody who guesses managers’ PINs all day gets to try about a hundred', async () => {
  let guesses = 0;
  for (let now = 0; now < 86_400;) {
    after(now);
    try {
      expect(await findApprover(shop.db, '0000', 'orders.cancel')).toBeNull();
      guesses += 1;
    } catch (error) {
      if (!(error instanceof LockedOutError)) throw error;
      now += error.retryAfterSec;
    }
  }
  expect(guesses).toBe(104);
});

test('nobody can sign in as a deactivated user, and such attempts aren’t counted', async () => {
  await shop.api.patch(`/users/${ana.id}/deactivate`);
  expect(await logIn('2222')).toBeNull();
  expect(await verifyUserLogin(shop.db, 'nobody', '2222')).toBeNull();
  expect(await shop.db.all("SELECT key FROM kv WHERE key LIKE 'auth_throttle:%'")).toEqual([]);
});

test.each(['not JSON', '[1]', '{"fails":"x","until":null}'])(
  'a record that holds %s counts as none',
  async (record) => {
    await setKv(shop.db, `auth_throttle:login:${ana.id}`, record);
    expect(await logIn('0000')).toBeNull();
    expect(await attempts()).toMatchObject({ fails: 1, until: 0 });
  },
);

test('an approver is active, holds the permission and has the PIN', async () => {
  type Asked = [pin: string, permission: Parameters<typeof findApprover>[2]];
  const twin = await addStaff(shop.db, 'Ben', 'role_manager', '2222');
  const gone = await addStaff(shop.db, 'Carl', 'role_manager', '3333');
  await shop.api.patch(`/users/${gone.id}/deactivate`);
  const ask = async (...asked: Asked) => (await findApprover(shop.db, ...asked))?.name ?? null;

  expect(await ask('2222', 'pos.transactions.void.approve')).toBe('Ben');
  expect(await ask('1234', 'bank_accounts.manage')).toBe('Owner');
  expect(await ask('1234', '*')).toBe('Owner');

  const refused: Asked[] = [
    ['2222', '*'],
    ['2222', 'users.manage'],
    ['3333', 'orders.cancel'],
    ['9999', 'orders.cancel'],
    ['', 'orders.cancel'],
  ];
  for (const asked of refused) expect(await ask(...asked)).toBeNull();
  await expect(ask('1234', 'orders.cancel')).rejects.toThrow('Too many attempts, try again in 30s.');
  expect(await verifyUserLogin(shop.db, twin.id, '2222')).not.toBeNull();
});
