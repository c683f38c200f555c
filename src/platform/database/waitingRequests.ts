/**
 * Reads wait until a transaction has ended, but no longer than this many milliseconds if it hasn't written anything: a
 * backup only reads, and takes minutes.
 */
const PATIENCE = 1000;

/** If all requests have to wait, look again after this many milliseconds. */
export const PAUSE = 10;

interface DatabaseRequest {
  action: string;
  connection?: number;
  sql?: string;
  inTransaction?: boolean;
}

/**
 * Decides which request a database answers next. What belongs to a write goes first, so that a sale never waits behind a
 * queue of lists. All others keep their order. A read outside of a transaction never sees half of what that writes.
 */
export class WaitingRequests<Request extends DatabaseRequest> {
  readonly #waiting: Request[] = [];
  /** The open transaction of each connection. */
  readonly #transactions = new Map<number | undefined, { since: number; hasWritten: boolean }>();

  get isEmpty(): boolean {
    return this.#waiting.length === 0;
  }

  add(requests: readonly Request[]): void {
    for (const request of requests) this.#waiting.push(request);
  }

  /**
   * Removes and returns the request to answer next. Returns nothing if all have to wait for a transaction: then call this
   * again after a `PAUSE`, or when a request has come.
   */
  take(now: number): Request | undefined {
    let next = this.#waiting.findIndex(belongsToWrite);
    const isHeld = [...this.#transactions.values()].some(({ since }) => now - since <= PATIENCE);
    if (next === -1 && !isHeld) {
      next = this.#waiting.findIndex(({ connection }) => !this.#transactions.get(connection)?.hasWritten);
    }
    return next === -1 ? undefined : this.#waiting.splice(next, 1)[0];
  }

  /** Must be told of each request once it is answered. */
  note({ action, connection, sql = '', inTransaction }: DatabaseRequest, now: number): void {
    if (action === 'begin') this.#transactions.set(connection, { since: now, hasWritten: false });
    if (action === 'run' && /^(COMMIT|ROLLBACK)$/.test(sql)) this.#transactions.delete(connection);
    const transaction = this.#transactions.get(connection);
    if (transaction && action === 'run' && inTransaction) transaction.hasWritten = true;
  }
}

/** A connection is only closed when its earlier reads have been answered. */
function belongsToWrite({ action, inTransaction }: DatabaseRequest): boolean {
  return inTransaction === true || !['all', 'close', 'takePlace'].includes(action);
}
