import type { Href, ImperativeRouter } from 'expo-router';

import { placeInSight } from '@/kit/form/drafts';
import { leave } from '@/kit/form/leave';

/**
 * Goes to a page from a menu, and closes what was opened on the way: a screen left behind would stay in memory all day.
 */
export function startAt(router: ImperativeRouter, href: Href): void {
  leave(placeInSight(), () => {
    if (router.canDismiss()) router.dismissAll();
    router.replace(href);
  });
}
