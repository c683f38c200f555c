import { create } from 'zustand';

export interface SyncStatus {
  online: boolean;
  /** Sales that wait to be sent. */
  pending: number;
  lastError: string | null;
}

/** Whether requests are answered. In local mode the device answers them itself: always. */
export const useSyncStatus = create<SyncStatus>()(() => ({ online: true, pending: 0, lastError: null }));
