/** The form in which SQLCipher takes the 32 bytes themselves as its key, without deriving one from a passphrase. */
export function rawKey(key: string): string {
  if (!/^[0-9a-f]{64}$/.test(key)) throw new Error('Malformed database key.');
  return `x'${key}'`;
}
