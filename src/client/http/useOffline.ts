import { useSyncStatus } from './useSyncStatus';

/** Whether changes have to wait for the server. In local mode never. */
export function useOffline(): boolean {
  return useSyncStatus(({ online }) => !online);
}
