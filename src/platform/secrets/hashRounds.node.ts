import { hash } from 'node:crypto';

export async function hashRounds(salt: string, secret: string, rounds: number): Promise<string> {
  let text = secret;
  for (let round = 0; round < rounds; round++) text = hash('sha256', `${salt}:${text}`);
  return text;
}
