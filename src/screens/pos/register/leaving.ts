import type { SyncStatus } from '@/client/http/useSyncStatus';
import { counted } from '@/rules/fmt';

type Refusal = readonly [title: string, text: string];

/** Why a cashier can't leave now, or null. Sales that the server has refused keep nobody: they stay on this device. */
export function refusalToLeave({
  online,
  pending,
  refused,
}: Pick<SyncStatus, 'online' | 'pending' | 'refused'>): Refusal | null {
  if (pending > refused) {
    return [counted(pending - refused, 'unsynced sale'), 'Reconnect and let the queue drain before signing out.'];
  }
  return online ? null : ['Offline', 'Reconnect before signing out.'];
}
