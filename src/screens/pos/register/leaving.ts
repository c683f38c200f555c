import type { SyncStatus } from '@/client/http/useSyncStatus';
import { counted } from '@/rules/fmt';

type Refusal = readonly [title: string, text: string];

/** Why a cashier can't leave now, or null. Sales that the server doesn't take keep nobody: they stay on this device. */
export function refusalToLeave({ online, awaited }: Pick<SyncStatus, 'online' | 'awaited'>): Refusal | null {
  if (awaited > 0) {
    return [counted(awaited, 'unsynced sale'), 'Reconnect and let the queue drain before signing out.'];
  }
  return online ? null : ['Offline', 'Reconnect before signing out.'];
}
