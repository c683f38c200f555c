import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { getKv, setKv } from '@/devicedb/kv';
import { UserError } from '@/localapi/core/UserError';
import { parseJsonObject } from '@/rules/jsonObject';
import { num } from '@/rules/wire';

const FREE_ATTEMPTS = 5;
const FIRST_LOCK = 30_000;
const LONGEST_LOCK = 900_000;
/**
 * A shared count loses one failure in this time. Were it shorter than the longest lock, guesses would speed up again.
 */
const FADING = LONGEST_LOCK;

/** The device's clock at the start of the app, and one that nobody can set, but which stands still in a device's sleep. */
const START = { clock: Date.now(), awake: performance.now() };

/** The failed attempts in a row, the time until which further ones are refused, and when the last one was by `ranTo()`. */
interface ThrottleState {
  fails: number;
  until: number;
  failedAt: number;
}

export class LockedOutError extends UserError {
  override name = 'LockedOutError';

  constructor(readonly retryAfterSec: number) {
    super(`Too many attempts, try again in ${retryAfterSec}s.`);
  }
}

/**
 * Checks a secret unless its key is locked, and counts a failure if the check finds nothing. A success resets the
 * count, except where several people share a key: otherwise one could use one's own secret to keep guessing other
 * people's. A shared count fades with time instead.
 */
export async function throttled<T>(
  db: AppDb,
  key: string,
  check: () => Promise<T | null>,
  { isShared = false } = {},
): Promise<T | null> {
  await shortenLock(db, key);
  assertNotLockedOut(await readState(db, key));
  const found = await check();
  await db.transaction(async (tx) => {
    const state = await readState(tx, key);
    // Of several attempts at the same time, those after the one that set the lock don't learn their result.
    assertNotLockedOut(state);
    if (found === null) await saveState(tx, key, afterFailure(state, isShared));
    else if (!isShared) await forgetAttempts(tx, key);
  });
  return found;
}

export async function forgetAttempts(tx: AppDbTx, key: string): Promise<void> {
  await tx.run('DELETE FROM kv WHERE key = ?', [entry(key)]);
}

/** If the device's clock was set back during a lock, it lasts at most the longest lock time from now on. */
async function shortenLock(db: AppDb, key: string): Promise<void> {
  const until = Date.now() + LONGEST_LOCK;
  if ((await readState(db, key)).until <= until) return;
  await db.transaction(async (tx) => {
    const state = await readState(tx, key);
    if (state.until > until) await saveState(tx, key, { ...state, until });
  });
}

function assertNotLockedOut({ until }: ThrottleState): void {
  const remaining = until - Date.now();
  if (remaining > 0) throw new LockedOutError(Math.ceil(remaining / 1000));
}

/** From the fifth failure on, each one locks for twice as long as the one before. */
function afterFailure(state: ThrottleState, fades: boolean): ThrottleState {
  const failedAt = ranTo();
  const fails = (fades ? unfaded(state, failedAt) : state.fails) + 1;
  if (fails < FREE_ATTEMPTS) return { fails, until: 0, failedAt };
  return { fails, until: Date.now() + Math.min(FIRST_LOCK * 2 ** (fails - FREE_ATTEMPTS), LONGEST_LOCK), failedAt };
}

/**
 * What is left of a shared count. Whoever sets the device's clock forward ends a lock, but the next wrong guess sets a new
 * one at once: the count fades while the app runs, and by a single failure while it is closed.
 */
function unfaded({ fails, failedAt }: ThrottleState, at: number): number {
  const closed = Math.min(Math.max(START.clock - failedAt, 0), FADING);
  const ran = Math.max(at - Math.max(failedAt, START.clock), 0);
  return Math.max(fails - Math.floor((closed + ran) / FADING), 0);
}

/** The time that it would be if nobody had set the clock since the app was started. */
function ranTo(): number {
  return Math.round(START.clock + performance.now() - START.awake);
}

async function readState(db: AppDbTx, key: string): Promise<ThrottleState> {
  const stored = parseJsonObject(await getKv(db, entry(key)));
  return { fails: num(stored?.fails), until: num(stored?.until), failedAt: num(stored?.failedAt) };
}

async function saveState(tx: AppDbTx, key: string, state: ThrottleState): Promise<void> {
  await setKv(tx, entry(key), JSON.stringify(state));
}

function entry(key: string): string {
  return `auth_throttle:${key}`;
}
