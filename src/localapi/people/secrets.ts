import { bytesToHex } from '@noble/hashes/utils.js';

import type { LocalUser } from '@/localapi/core/SessionUser';
import { UserError } from '@/localapi/core/UserError';
import { hashRounds } from '@/platform/hashRounds';
import { randomBytes } from '@/platform/randomBytes';

export type SecretMethod = LocalUser['secretMethod'];

/** How a PIN or password is stored. Backups carry it to other devices, so its form never changes. */
export interface SecretHash {
  salt: string;
  hash: string;
  rounds: number;
}

const ROUNDS = 10_000;

/** A secret as it was typed: blanks at its ends are part of it. */
export function secretText(value: unknown): string {
  return typeof value === 'string' ? value : '';
}

export function isPin(secret: string): boolean {
  return /^[0-9]{4,6}$/.test(secret);
}

/** Why a new secret can't be taken, or null. */
export function secretProblem(method: SecretMethod, secret: string): string | null {
  if (method === 'pin') return isPin(secret) ? null : 'PIN must be 4–6 digits.';
  return secret.length >= 6 ? null : 'Password must be at least 6 characters.';
}

export function validateSecret(method: SecretMethod, secret: string): void {
  const problem = secretProblem(method, secret);
  if (problem) throw new UserError(problem);
}

export async function hashSecret(secret: string): Promise<SecretHash> {
  const salt = bytesToHex(randomBytes(16));
  return { salt, hash: await hashRounds(salt, secret, ROUNDS), rounds: ROUNDS };
}

export async function verifySecret(secret: string, { salt, hash, rounds }: SecretHash): Promise<boolean> {
  const offered = await hashRounds(salt, secret, Math.max(rounds, 1));
  if (offered.length !== hash.length) return false;
  let difference = 0;
  // To the end whatever it finds, so that the time tells nothing.
  for (let index = 0; index < hash.length; index++) difference |= offered.charCodeAt(index) ^ hash.charCodeAt(index);
  return difference === 0;
}
