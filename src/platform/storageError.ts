import { isDamaged } from './isDamaged';
import { isDiskFull } from './isDiskFull';

export const NO_SPACE = 'There is not enough free space.';
export const DAMAGED = 'The data on this device is damaged.';

/** Why a database could not do its work, in words for a shop. Null where it is no matter of its storage. */
export function databaseProblem(error: unknown): string | null {
  if (isDiskFull(error)) return NO_SPACE;
  return isDamaged(error) ? DAMAGED : null;
}

/** Why a file could not be written or read, in words for a shop. The systems' own are for developers. */
export function storageError(text: string, cause?: unknown): Error {
  return new Error(isDiskFull(cause) ? NO_SPACE : text, { cause });
}

/** Takes a step with a file. A failure is told by this text. */
export async function inWords<T>(text: string, step: () => Promise<T>): Promise<T> {
  try {
    return await step();
  } catch (error) {
    throw storageError(text, error);
  }
}
