import type { AppDb, AppDbTx } from '@/devicedb/AppDb';
import { getKv, setKv } from '@/devicedb/kv';
import { UserError } from '@/localapi/core/UserError';
import { parseJsonObject } from '@/rules/jsonObject';
import { num } from '@/rules/wire';

const FREE_ATTEMPTS = 5;
const FIRST_LOCK = 30_000;
const LONGEST_LOCK = 900_000;

/** The failed attempts in a row, and the time before which no further one is let in. */
interface ThrottleState {
  fails: number;
  until: number;
}

export class LockedOutError extends UserError {
  override name = 'LockedOutError';

  constructor(readonly retryAfterSec: number) {
    super(`Too many attempts, try again in ${retryAfterSec}s.`);
  }
}

/** Runs a check of a secret unless its key is locked, and counts it as failed when it finds nothing. */
export async function throttled<T>(db: AppDb, key: string, check: () => Promise<T | null>): Promise<T | null> {
  assertNotLockedOut(await readState(db, key));
  const found = await check();
  await db.transaction(async (tx) => {
    const state = await readState(tx, key);
    // Of attempts made at the same time, those after the one that set the lock learn nothing.
    assertNotLockedOut(state);
    if (found === null) await setKv(tx, entry(key), JSON.stringify(afterFailure(state)));
    else await forgetAttempts(tx, key);
  });
  return found;
}

export async function forgetAttempts(tx: AppDbTx, key: string): Promise<void> {
  await tx.run('DELETE FROM kv WHERE key = ?', [entry(key)]);
}

function assertNotLockedOut({ until }: ThrottleState): void {
  const remaining = until - Date.now();
  // No lock is longer than the longest: this one was set while the device's clock was ahead.
  if (remaining > LONGEST_LOCK) return;
  if (remaining > 0) throw new LockedOutError(Math.ceil(remaining / 1000));
}

/** From the fifth failure on each one locks for twice as long as the one before. */
function afterFailure(state: ThrottleState): ThrottleState {
  const fails = state.fails + 1;
  if (fails < FREE_ATTEMPTS) return { fails, until: 0 };
  return { fails, until: Date.now() + Math.min(FIRST_LOCK * 2 ** (fails - FREE_ATTEMPTS), LONGEST_LOCK) };
}

async function readState(db: AppDbTx, key: string): Promise<ThrottleState> {
  const stored = parseJsonObject(await getKv(db, entry(key)));
  return { fails: num(stored?.fails), until: num(stored?.until) };
}

function entry(key: string): string {
  return `auth_throttle:${key}`;
}
