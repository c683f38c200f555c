import { create } from 'zustand';

import { isLocalBackend } from '@/rules/activeMode';

export interface SyncStatus {
  online: boolean;
  /** This workspace's sales that have not reached the server as they were made. */
  pending: number;
  /** Those of them that no upload sends by itself: the server has refused them, or recorded them otherwise. */
  refused: number;
  lastError: string | null;
  setOnline: (online: boolean) => void;
  setQueueState: (pending: number, lastError: string | null, refused?: number) => void;
}

/** Whether requests are answered. In local mode the device answers them itself: always. */
export const useSyncStatus = create<SyncStatus>()((set) => ({
  online: true,
  pending: 0,
  refused: 0,
  lastError: null,
  setOnline: (online) => set({ online: online || isLocalBackend() }),
  setQueueState: (pending, lastError, refused = 0) => set({ pending, lastError, refused }),
}));
