import type { SqlValue } from './driver';

export type WorkerRequest =
  | { action: 'open' }
  | { action: 'openSuccessor' }
  | { action: 'exec'; connection: number; sql: string }
  | { action: 'run' | 'all'; connection: number; sql: string; params: readonly SqlValue[]; inTransaction: boolean }
  | { action: 'begin'; connection: number }
  | { action: 'close'; connection: number }
  | { action: 'takePlace'; connection: number }
  | { action: 'discard'; connection: number };

/** Requests travel in batches. Each batch gets one list of replies, in the same order. */
export type WorkerReply = { value: unknown } | { error: string };
