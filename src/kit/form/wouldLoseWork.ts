import { isWorkUnfinished } from '@/platform/browserBack';

import { EVERY_PAGE, isUnsaved } from './drafts';

/** Whether a restart of the app would lose a cart or typed work. Both outlive a lock. */
export function wouldLoseWork(): boolean {
  return isWorkUnfinished() || isUnsaved(EVERY_PAGE);
}
