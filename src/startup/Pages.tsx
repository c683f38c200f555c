import { Gate } from './Gate';
import { readCode } from './readCode';

/** All pages with their router. */
export function Pages() {
  return (
    <Gate open={readPages} waiting="Loading Quorvel Mirelund…" failed="Part of the app did not load">
      {({ PagesRouter }) => <PagesRouter />}
    </Gate>
  );
}

/** Most of the app's code. */
export function readPages(again?: boolean) {
  return readCode(() => import('./PagesRouter'), again);
}
