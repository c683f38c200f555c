import { isReleaseGone } from '@/platform/isReleaseGone';
import { restartApp } from '@/platform/restartApp';

let isSpoilt = false;

/** For code that the first screens do without, so that they come sooner. */
export async function readCode<Code>(read: () => Promise<Code>): Promise<Code> {
  if (isSpoilt) await restartApp();
  try {
    return await read();
  } catch (error) {
    if (await isReleaseGone(error)) {
      await restartApp();
      return new Promise(() => {});
    }
    // A public network may have answered with a page of its own: this start doesn't ask for the code again.
    isSpoilt = !(error instanceof Error && error.name === 'AsyncRequireError');
    throw new Error('Check the connection and try again.', { cause: error });
  }
}
