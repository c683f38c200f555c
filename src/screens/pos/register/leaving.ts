import type { SyncStatus } from '@/client/http/useSyncStatus';
import { counted } from '@/rules/fmt';

type Refusal = readonly [title: string, text: string];

/** Why a cashier can't leave now, or null. A sale that the server has refused keeps nobody from ending their shift. */
export function refusalToLeave(
  { online, pending, refused }: Pick<SyncStatus, 'online' | 'pending' | 'refused'>,
  leaving: 'shift' | 'device',
): Refusal | null {
  if (pending > refused) {
    return [counted(pending - refused, 'unsynced sale'), 'Reconnect and let the queue drain before signing out.'];
  }
  if (!online) return ['Offline', 'Reconnect before signing out.'];
  if (leaving === 'device' && refused > 0) {
    return [counted(refused, 'unsynced sale'), `Tap “${refused} unsynced” to see what the server says.`];
  }
  return null;
}
