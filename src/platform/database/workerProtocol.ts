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

/**
 * Requests travel in batches, and so do their replies, but not in the same order: each reply names its request, which
 * both sides number as they come.
 */
export type WorkerReply = { request: number } & ({ value: unknown } | { error: { name: string; message: string } });
