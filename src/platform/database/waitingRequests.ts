import type { WorkerRequest } from './workerProtocol';

/** For how many milliseconds a transaction keeps reads waiting. A sale has ended by then; a backup goes on. */
const PATIENCE = 1000;

/** What must not wait, as the time that it would take. */
const FIRST = -1;

/**
 * The requests to a database, ordered so that a sale waits for no list: writes and transactions come first, then reads,
 * beginning with those that were quickest the last time.
 */
export class WaitingRequests<Request extends WorkerRequest> {
  readonly #waiting: Request[] = [];
  /** How long each statement took the last time. */
  readonly #times = new Map<string, number>();
  #transactionSince: number | null = null;

  get isEmpty(): boolean {
    return this.#waiting.length === 0;
  }

  add(requests: readonly Request[]): void {
    for (const request of requests) this.#waiting.push(request);
  }

  /**
   * The next request to answer, if it probably takes less than `limit` milliseconds. Undefined also when all of them
   * wait for a transaction to end.
   */
  take(now: number, limit = Infinity): Request | undefined {
    const since = this.#transactionSince;
    if (since !== null && now - since > PATIENCE) return this.#waiting.shift();
    let next = -1;
    let least = Infinity;
    for (const [index, request] of this.#waiting.entries()) {
      const time = this.#timeOf(request);
      if (next < 0 || time < least) [next, least] = [index, time];
      if (time === FIRST) break;
    }
    if (least > (since === null ? limit : FIRST)) return undefined;
    return this.#waiting.splice(next, 1)[0];
  }

  /** Takes note of an answered request and the milliseconds that it took. */
  note(request: WorkerRequest, took: number, now: number): void {
    if (request.action === 'begin') this.#transactionSince = now;
    if (request.action === 'run' && /^(COMMIT|ROLLBACK)$/.test(request.sql)) this.#transactionSince = null;
    if (request.action === 'all') this.#times.set(request.sql, took);
  }

  #timeOf(request: WorkerRequest): number {
    // Reads that were asked for before the end are still answered.
    if (request.action === 'close' || request.action === 'takePlace') return Infinity;
    if (request.action !== 'all' || request.inTransaction) return FIRST;
    return this.#times.get(request.sql) ?? 0;
  }
}
