import { isDamaged } from './isDamaged';
import { isDiskFull } from './isDiskFull';

export const NO_SPACE = 'There is not enough free space.';
export const DAMAGED = 'The data on this device is damaged.';

/** A message for the user if a database failed because of its storage, otherwise null. */
export function databaseProblem(error: unknown): string | null {
  if (isDiskFull(error)) return NO_SPACE;
  return isDamaged(error) ? DAMAGED : null;
}

/** An error with a message for the user, because those of file systems are written for developers. */
export function storageError(text: string, cause?: unknown): Error {
  return new Error(isDiskFull(cause) ? NO_SPACE : text, { cause });
}

/** Runs a step with a file. If it fails, the error says this text. */
export async function inWords<T>(text: string, step: () => Promise<T>): Promise<T> {
  try {
    return await step();
  } catch (error) {
    throw storageError(text, error);
  }
}
