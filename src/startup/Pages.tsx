import { Gate } from './Gate';

/** All pages with their router. */
export function Pages() {
  return (
    <Gate open={readPages} waiting="Loading Quorvel Mirelund…" failed="Part of the app did not load">
      {({ PagesRouter }) => <PagesRouter />}
    </Gate>
  );
}

/** Most of the app's code: the first screens do without it, so that they come sooner. */
export async function readPages() {
  try {
    return await import('./PagesRouter');
  } catch (error) {
    throw new Error('Check the connection and try again.', { cause: error });
  }
}
