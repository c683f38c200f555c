import { restartApp } from '@/platform/restartApp';

import { Gate } from './Gate';

/** All pages with their router. */
export function Pages() {
  return (
    <Gate open={readPages} waiting="Loading Quorvel Mirelund…" failed="Part of the app did not load">
      {({ PagesRouter }) => <PagesRouter />}
    </Gate>
  );
}

let isSpoilt = false;

/** Most of the app's code: the first screens do without it, so that they come sooner. */
export async function readPages() {
  if (isSpoilt) await restartApp();
  try {
    return await import('./PagesRouter');
  } catch (error) {
    // A public network may have answered with a page of its own: this start doesn't ask for the code again.
    isSpoilt = !(error instanceof Error && error.name === 'AsyncRequireError');
    throw new Error('Check the connection and try again.', { cause: error });
  }
}
