import { create } from 'zustand';

import { isLocalBackend } from '@/rules/activeMode';

export interface SyncStatus {
  online: boolean;
  /** How many sales of this workspace have not reached the server, or were recorded differently. */
  pending: number;
  /**
   * How many of them aren't sent automatically: the server has refused them or recorded them differently, or they wait
   * for somebody who may send them.
   */
  refused: number;
  /** How many keep their cashier here, because they will soon be sent. */
  awaited: number;
  lastError: string | null;
  setOnline: (online: boolean) => void;
  setQueueState: (pending: number, lastError: string | null, refused: number, awaited: number) => void;
}

/** Whether the server answers. Always true in local mode, where the device itself does. */
export const useSyncStatus = create<SyncStatus>()((set) => ({
  online: true,
  pending: 0,
  refused: 0,
  awaited: 0,
  lastError: null,
  setOnline: (online) => set({ online: online || isLocalBackend() }),
  setQueueState: (pending, lastError, refused, awaited) => set({ pending, lastError, refused, awaited }),
}));
