import { apiErrorMessage, apiErrorStatus, isNetworkError, isPostponed, UnconfirmedError } from '@/client/http/errors';
import { parseJsonObject } from '@/rules/jsonObject';
import type { PosTransaction } from '@/rules/records/PosTransaction';

import type { OfflineStore, QueuedSale } from './OfflineStore';
import { recordedOtherwise } from './recordedOtherwise';
import { isShiftOver, type createTransaction, type PosSaleRequest } from './sales';
import { withNames } from './withNames';

export interface DrainResult {
  /** What has reached the server. */
  synced: PosSaleRequest[];
  /** Why the rest of the queue waits, or null. */
  error: string | null;
  /** The branches whose sales wait for somebody else, because this person may not send them. */
  otherBranches: readonly string[];
}

/** A request as it waits. Once the server refuses it, the catalogue may have forgotten what was sold. */
export interface QueuedRequest extends PosSaleRequest {
  product_names?: Readonly<Record<string, string>>;
}

const NOT_ALLOWED = 'You may not send these sales. They wait on this device for somebody who may.';

/** Sends the sales that were made without a connection, oldest first. */
export class SaleSyncService {
  /** Told of each sale that the server has recorded, in the server's own words. */
  onSaleSynced: ((sale: QueuedSale, recorded: PosTransaction) => void) | null = null;

  constructor(
    private readonly api: { createTransaction: typeof createTransaction },
    private readonly store: OfflineStore,
    /** The workspace that is signed in, or null. */
    private readonly getWorkspace: () => string | null,
  ) {}

  /**
   * Stops when the server can't take sales at the moment. A sale that it refuses for good doesn't hold up the others, nor
   * does a branch whose sales this person may not send: they go on waiting for somebody who may.
   */
  async drain(): Promise<DrainResult> {
    const synced: PosSaleRequest[] = [];
    const otherBranches: string[] = [];
    for (;;) {
      const workspace = this.getWorkspace();
      const sale = workspace === null ? null : await this.store.peekOldest(workspace, otherBranches);
      if (!sale || this.getWorkspace() !== workspace) {
        return { synced, error: otherBranches.length > 0 ? NOT_ALLOWED : null, otherBranches };
      }
      const queued = parseJsonObject(sale.payloadJson) as QueuedRequest | null;
      if (!queued) {
        await this.store.recordFailure(sale.id, 'Its record on this device can’t be read.', 'refused');
        continue;
      }
      const { product_names: names = {}, ...request } = queued;
      let recorded: PosTransaction;
      try {
        recorded = await this.api.createTransaction(request, sale.idempotencyKey, sale.branchId);
        await this.settle(sale, request, recorded);
      } catch (failure) {
        const error = failure instanceof UnconfirmedError ? (failure.lastTry ?? failure) : failure;
        if (apiErrorStatus(error) === 403) {
          if (this.getWorkspace() === workspace) otherBranches.push(sale.branchId);
          continue;
        }
        const reason = await this.keepWaiting(sale, names, error);
        // Somebody who has signed in to another workspace in the meantime has a separate queue.
        if (reason !== null && (this.getWorkspace() ?? workspace) === workspace) {
          return { synced, error: reason, otherBranches };
        }
        continue;
      }
      synced.push(request);
      this.onSaleSynced?.(sale, recorded);
    }
  }

  private async settle(sale: QueuedSale, request: PosSaleRequest, recorded: PosTransaction): Promise<void> {
    const difference = recordedOtherwise(sale.totalAmount, request, recorded);
    if (difference === null) await this.store.remove(sale.id);
    else await this.store.recordFailure(sale.id, difference, 'differing');
  }

  /** Why the upload stops here, or null if the next sale can be sent. */
  private async keepWaiting(
    { id, offlineRef }: QueuedSale,
    names: Readonly<Record<string, string>>,
    error: unknown,
  ): Promise<string | null> {
    if (isNetworkError(error)) return 'The server doesn’t answer. Sales wait on this device until it does.';
    if (apiErrorStatus(error) === 401) return 'Session expired — sign in again to finish syncing sales.';
    const message = withNames(apiErrorMessage(error), new Map(Object.entries(names)));
    const isLater = isPostponed(error);
    const refused = isShiftOver(error) ? 'late' : 'refused';
    await this.store.recordFailure(id, message, isLater ? 'waiting' : refused);
    return isLater ? `Sale ${offlineRef} has to wait: ${message}` : null;
  }
}
