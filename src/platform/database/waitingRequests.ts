/** For how many milliseconds a transaction keeps reads waiting. A sale has ended by then; a backup goes on. */
const PATIENCE = 1000;

/** A slow read waits for this long after a quick answer. Whoever got that may have more to ask: a sale does. */
export const PAUSE = 10;
const QUICK = 4;

/** What must not wait, as the time that it would take. */
const FIRST = -1;

interface DatabaseRequest {
  action: string;
  sql?: string;
  inTransaction?: boolean;
}

/**
 * The requests to a database, ordered so that a sale waits for no list: writes and transactions come first, then reads,
 * beginning with those that were quickest the last time.
 */
export class WaitingRequests<Request extends DatabaseRequest> {
  readonly #waiting: Request[] = [];
  /** How long each statement took the last time. */
  readonly #times = new Map<string, number>();
  #transactionSince: number | null = null;
  #lastQuick = -Infinity;

  get isEmpty(): boolean {
    return this.#waiting.length === 0;
  }

  add(requests: readonly Request[]): void {
    for (const request of requests) this.#waiting.push(request);
  }

  /** The next request to answer. Undefined when it is better to wait for others: then ask again after a pause. */
  take(now: number): Request | undefined {
    const since = this.#transactionSince;
    if (since !== null && now - since > PATIENCE) return this.#waiting.shift();
    let next = 0;
    let least = Infinity;
    for (const [index, request] of this.#waiting.entries()) {
      const time = this.#timeOf(request);
      if (time < least) [next, least] = [index, time];
      if (time === FIRST) break;
    }
    const isHeld = since !== null || (least > QUICK && now - this.#lastQuick < PAUSE);
    return isHeld && least !== FIRST ? undefined : this.#waiting.splice(next, 1)[0];
  }

  /** Takes note of an answered request and the milliseconds that it took. */
  note({ action, sql = '' }: DatabaseRequest, took: number, now: number): void {
    if (action === 'begin') this.#transactionSince = now;
    if (action === 'run' && /^(COMMIT|ROLLBACK)$/.test(sql)) this.#transactionSince = null;
    if (action === 'all') this.#times.set(sql, took);
    if (took < QUICK) this.#lastQuick = now;
  }

  #timeOf({ action, sql = '', inTransaction }: DatabaseRequest): number {
    // Reads that were asked for before the end are still answered.
    if (action === 'close' || action === 'takePlace') return Infinity;
    if (action !== 'all' || inTransaction) return FIRST;
    return this.#times.get(sql) ?? 0;
  }
}
