/**
 * For how many milliseconds a transaction that has written nothing keeps reads waiting: a backup goes on for longer.
 */
const PATIENCE = 1000;

/** A slow read waits for this long after a quick answer. Whoever got that may have more to ask: a sale does. */
export const PAUSE = 10;
const QUICK = 4;

/** What must not wait, as the time that it would take. */
const FIRST = -1;

interface DatabaseRequest {
  action: string;
  connection?: number;
  sql?: string;
  inTransaction?: boolean;
}

/**
 * The requests to a database, ordered so that a sale waits for no list: writes and transactions come first, then reads,
 * beginning with those that were quickest the last time. What a transaction has written is read when it is complete.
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

  /** The next request to answer. Undefined when it is better to wait for others: then ask again after a pause. */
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

  /** Takes note of an answered request and the milliseconds that it took. */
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

  /** Whether a request would read what a transaction has only written in part. */
  #seesHalf({ action, connection, inTransaction }: DatabaseRequest): boolean {
    const isBeside = action === 'all' && !inTransaction && this.#transaction?.connection === connection;
    return isBeside && this.#transaction?.hasWritten === true;
  }

  #timeOf({ action, sql = '', inTransaction }: DatabaseRequest): number {
    // Reads that were asked for before the end are still answered.
    if (action === 'close' || action === 'takePlace') return Infinity;
    if (action !== 'all' || inTransaction) return FIRST;
    return this.#times.get(sql) ?? 0;
  }
}
