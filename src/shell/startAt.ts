import type { Href, ImperativeRouter } from 'expo-router';

import { EVERY_PAGE } from '@/kit/form/drafts';
import { leave } from '@/kit/form/leave';

/** Goes to where a menu leads. What was opened on the way closes: a screen left behind would live on all day. */
export function startAt(router: ImperativeRouter, href: Href): void {
  leave(EVERY_PAGE, () => {
    if (router.canDismiss()) router.dismissAll();
    router.replace(href);
  });
}
