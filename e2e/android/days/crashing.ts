import { guarded, meant } from '../host/faults';
import { find, wait } from '../host/phone';
import { startShop } from '../shop';

/** After an error that nobody catches the app starts anew, and after a second one it ends. */
export default async function crashing(): Promise<void> {
  await startShop();
  meant.words = 'The screen fell down';
  guarded(crash);
  await find('Welcome back');
  guarded(crash);
  await wait(500);
  const told = meant.kinds.join();
  if (told !== 'error,error,crash') throw new Error(`The phone heard of: ${told}`);
}

function crash(): never {
  throw new Error(meant.words);
}
