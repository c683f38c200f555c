/**
 * Reads wait until a transaction has ended, but no longer than this many milliseconds if it hasn't written anything: a
 * backup only reads, and takes minutes.
 */
const PATIENCE = 1000;

/**
 * For this many milliseconds after a quick answer, no slow read begins. A sale asks one thing after the other, and its
 * next request may already be on its way.
 */
export const PAUSE = 10;

/** An answer is quick if it took fewer milliseconds than this. */
const QUICK = 4;

/**
 * If others have overtaken the oldest request for this many milliseconds, it is answered next. Otherwise a slow list could
 * wait for ever while the app keeps asking for something else.
 */
const LONGEST = 3000;

/** Counts as the time of requests that must not wait, so that they come before all reads. */
const FIRST = -1;

interface DatabaseRequest {
  action: string;
  connection?: number;
  sql?: string;
  inTransaction?: boolean;
}

/**
 * Decides which request a database answers next, so that a sale never waits behind a queue of lists. Writes and
 * transactions come first. Then come the reads, beginning with the one that took the least time when it was last
 * answered. A read outside of a transaction never sees half of what that writes.
 */
export class WaitingRequests<Request extends DatabaseRequest> {
  readonly #waiting: Request[] = [];
  /** How long each statement took the last time. */
  readonly #times = new Map<string, number>();
  /** The open transaction of each connection. */
  readonly #transactions = new Map<number | undefined, { since: number; hasWritten: boolean }>();
  #lastQuick = -Infinity;
  /** When the oldest request was last answered, or began to wait. */
  #lastOldest = 0;

  get isEmpty(): boolean {
    return this.#waiting.length === 0;
  }

  add(requests: readonly Request[], now: number): void {
    if (this.isEmpty) this.#lastOldest = now;
    for (const request of requests) this.#waiting.push(request);
  }

  /**
   * Removes and returns the request to answer next. Returns nothing if a more urgent one may be about to come: then call
   * this again after a `PAUSE`, or when a request has come.
   */
  take(now: number): Request | undefined {
    const open = [...this.#transactions.values()];
    const isInOrder = now - this.#lastOldest > LONGEST || open.some(({ since }) => now - since > PATIENCE);
    let next = -1;
    let least = Infinity;
    for (const [index, request] of this.#waiting.entries()) {
      if (this.#seesHalf(request)) continue;
      const time = this.#timeOf(request);
      if (next === -1 || time < least) [next, least] = [index, time];
      if (isInOrder || time === FIRST) break;
    }
    const isHeld = open.length > 0 || (least > QUICK && now - this.#lastQuick < PAUSE);
    if (next === -1 || (isHeld && !isInOrder && least !== FIRST)) return undefined;
    if (next === 0) this.#lastOldest = now;
    return this.#waiting.splice(next, 1)[0];
  }

  /** Must be told of each request once it is answered, and how many milliseconds that took. */
  note({ action, connection, sql = '', inTransaction }: DatabaseRequest, took: number, now: number): void {
    if (action === 'begin') this.#transactions.set(connection, { since: now, hasWritten: false });
    if (action === 'run' && /^(COMMIT|ROLLBACK)$/.test(sql)) this.#transactions.delete(connection);
    const transaction = this.#transactions.get(connection);
    if (transaction && action === 'run' && inTransaction) transaction.hasWritten = true;
    if (action === 'all') this.#times.set(sql, took);
    if (took < QUICK) this.#lastQuick = now;
  }

  /** Whether a request would read what an open transaction has written so far. */
  #seesHalf({ action, connection, inTransaction }: DatabaseRequest): boolean {
    return action === 'all' && !inTransaction && this.#transactions.get(connection)?.hasWritten === true;
  }

  #timeOf({ action, sql = '', inTransaction }: DatabaseRequest): number {
    // A connection is only closed when all reads have been answered.
    if (action === 'close' || action === 'takePlace') return Infinity;
    if (action !== 'all' || inTransaction) return FIRST;
    // A new one may be slow.
    return this.#times.get(sql) ?? QUICK;
  }
}
