import { DASHBOARDK, LOT_CHANGES, POSK, REPORTK } from '@/client/cache/queryKeys';
import { queryClient } from '@/client/cache/queryClient';
import { parseJsonObject } from '@/rules/jsonObject';

import type { QueuedSale } from './OfflineStore';
import { catalog, getOfflineStack } from './offlineStack';
import { salePlace, uploadWorkspace } from './place';
import type { QueuedRequest } from './SaleSyncService';
import type { PosSaleRequest } from './sales';
import { useSyncStatus } from '@/client/http/useSyncStatus';

const DRAWN_MS = 50;

let draining: Promise<void> | null = null;

/**
 * Stores a sale for the server under the cart's key: whatever was sent under that key before, the server records it
 * once. Returns the reference for its receipt.
 */
export async function ringOfflineSale(
  payload: PosSaleRequest,
  { total, key }: { total: number; key: string },
): Promise<string> {
  const place = salePlace();
  if (!place) throw new Error('Nobody is signed in.');
  const { store } = await getOfflineStack();
  const queued: QueuedRequest = { ...payload, product_names: namesOf(payload) };
  const { offlineRef, isNew } = await store.enqueue({
    ...place,
    idempotencyKey: key,
    payloadJson: JSON.stringify(queued),
    totalAmount: total,
    at: payload.transacted_at,
  });
  // The sale is safe by now. What follows must not fail the call, or the cashier would ring it up again.
  setTimeout(() => {
    if (isNew) takeOffCopy(payload);
    refreshPendingCount().catch(() => {});
  }, DRAWN_MS);
  return offlineRef;
}

function namesOf({ items }: PosSaleRequest): Record<string, string> {
  const sold = new Set(items.map((item) => item.product_id));
  const products = catalog.lists.getState().products.filter(({ id }) => sold.has(id));
  return Object.fromEntries(products.map(({ id, name }) => [id, name]));
}

function takeOffCopy({ items }: PosSaleRequest): void {
  const sold = items.map((item) => ({
    productId: item.product_id,
    variantId: item.variant_id,
    batchId: item.product_batch_id,
    qty: item.quantity,
    sellUom: item.sell_uom,
  }));
  void catalog.applyLocalStockDecrement(sold);
}

export async function refreshPendingCount(): Promise<number> {
  return publishQueue(useSyncStatus.getState().lastError);
}

/** Sends what is waiting. Callers during an upload wait for that one. */
export function drainNow(): Promise<void> {
  draining ??= upload().finally(() => {
    draining = null;
  });
  return draining;
}

/** What this workspace has in the queue, oldest first. */
export async function listQueuedSales(): Promise<QueuedSale[]> {
  const place = salePlace();
  return place ? (await getOfflineStack()).store.listQueued(place.workspace) : [];
}

/** The shift that a queued sale goes to. */
export function shiftOf({ payloadJson }: QueuedSale): unknown {
  return parseJsonObject(payloadJson)?.session_id;
}

/** Sends a refused sale again, if need be in another shift than its own. */
export async function resendSale({ id, shiftId = null }: { id: number; shiftId?: string | null }): Promise<void> {
  await (await getOfflineStack()).store.retry(id, shiftId);
  await drainNow();
}

/** Called once somebody has read how a sale was recorded. */
export async function dismissSale(id: number): Promise<void> {
  await (await getOfflineStack()).store.remove(id);
  await publishQueue(null);
}

async function upload(): Promise<void> {
  // Still reports it if somebody has to sign in again.
  if (uploadWorkspace() === null) return;
  try {
    const { synced, error, otherBranches } = await (await getOfflineStack()).saleSync.drain();
    await publishQueue(error, otherBranches);
    if (synced.length === 0) return;
    void catalog.refreshProducts(synced.flatMap(({ items }) => items.map((item) => item.product_id)));
    for (const queryKey of [POSK.all, REPORTK.all, DASHBOARDK.all, ...LOT_CHANGES]) {
      void queryClient.invalidateQueries({ queryKey });
    }
  } catch (error) {
    // Somebody may have left online mode meanwhile.
    if (salePlace()) useSyncStatus.setState({ lastError: error instanceof Error ? error.message : String(error) });
  }
}

async function publishQueue(error: string | null, otherBranches: readonly string[] = []): Promise<number> {
  const place = salePlace();
  const { pending, refused, awaited, problem } = place
    ? await (await getOfflineStack()).store.queueState(place.workspace, otherBranches)
    : { pending: 0, refused: 0, awaited: 0, problem: null };
  useSyncStatus.getState().setQueueState(pending, error ?? problem, refused, awaited);
  void queryClient.invalidateQueries({ queryKey: POSK.queued(place?.workspace ?? '') });
  return pending;
}
