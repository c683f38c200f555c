import type { Href, ImperativeRouter } from 'expo-router';

/** Goes to where a menu leads. What was opened on the way closes: a screen left behind would live on all day. */
export function startAt(router: ImperativeRouter, href: Href): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace(href);
}
