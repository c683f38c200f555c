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
  #transaction: { since: number; connection?: number; hasWritten: boolean } | null = null;
  #lastQuick = -Infinity;

  get isEmpty(): boolean {
    return this.#waiting.length === 0;
  }

  add(requests: readonly Request[]): void {
    for (const request of requests) this.#waiting.push(request);
  }

  /**
   * Removes and returns the request to answer next. Returns nothing if a more urgent one may be about to come: then call
   * this again after a `PAUSE`, or when a request has come.
   */
  take(now: number): Request | undefined {
    const transaction = this.#transaction;
    if (transaction && now - transaction.since > PATIENCE) {
      const oldest = this.#waiting.findIndex((request) => !this.#seesHalf(request));
      return oldest === -1 ? undefined : this.#waiting.splice(oldest, 1)[0];
    }
    let next = 0;
    let least = Infinity;
    for (const [index, request] of this.#waiting.entries()) {
      const time = this.#timeOf(request);
      if (time < least) [next, least] = [index, time];
      if (time === FIRST) break;
    }
    const isHeld = transaction !== null || (least > QUICK && now - this.#lastQuick < PAUSE);
    return isHeld && least !== FIRST ? undefined : this.#waiting.splice(next, 1)[0];
  }

  /** Must be told of each request once it is answered, and how many milliseconds that took. */
  note({ action, connection, sql = '', inTransaction }: DatabaseRequest, took: number, now: number): void {
    if (action === 'begin') this.#transaction = { since: now, connection, hasWritten: false };
    if (action === 'run' && /^(COMMIT|ROLLBACK)$/.test(sql)) this.#transaction = null;
    const transaction = this.#transaction;
    if (transaction && action === 'run' && inTransaction && transaction.connection === connection) {
      transaction.hasWritten = true;
    }
    if (action === 'all') this.#times.set(sql, took);
    if (took < QUICK) this.#lastQuick = now;
  }

  /** Whether a request would read what an open transaction has written so far. */
  #seesHalf({ action, connection, inTransaction }: DatabaseRequest): boolean {
    const isBeside = action === 'all' && !inTransaction && this.#transaction?.connection === connection;
    return isBeside && this.#transaction?.hasWritten === true;
  }

  #timeOf({ action, sql = '', inTransaction }: DatabaseRequest): number {
    // A connection is only closed when all reads have been answered.
    if (action === 'close' || action === 'takePlace') return Infinity;
    if (action !== 'all' || inTransaction) return FIRST;
    return this.#times.get(sql) ?? 0;
  }
}
