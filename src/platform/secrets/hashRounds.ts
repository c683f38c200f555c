import { requireNativeModule } from 'expo';

interface SecretHashModule {
  hash(salt: string, secret: string, rounds: number): Promise<string>;
}

/** SHA-256 of "salt:secret", and in every further round of "salt:" and the last digest in hexadecimal. */
export async function hashRounds(salt: string, secret: string, rounds: number): Promise<string> {
  return requireNativeModule<SecretHashModule>('SecretHash').hash(salt, secret, rounds);
}
