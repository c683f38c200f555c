import { exitCode, print } from './engine';
import { faultCount, tellEnd } from './faults';
import { startApp, texts, wait } from './phone';

/** Requests that are still running when a day ends may fail. */
const AFTERMATH = 2500;

/** Starts the app on a new phone and goes through the day. */
export async function run(day: () => Promise<void>): Promise<void> {
  try {
    startApp();
    await day();
    await wait(AFTERMATH);
    exitCode(faultCount() > 0 ? 1 : 0);
  } catch (error) {
    tellEnd(error);
    print(`   on the screen: ${texts().join(' | ')}`);
    exitCode(1);
  }
}
