import { useSyncStatus } from './useSyncStatus';

/** Whether changes have to wait for the server. Never in local mode. */
export function useOffline(): boolean {
  return useSyncStatus(({ online }) => !online);
}
