import type { ImperativeRouter } from 'expo-router';

import { notify } from '@/platform/notices';

import type { ShellModule } from './modules';
import { startAt } from './startAt';

/** Opens a module, or says that its screen doesn't exist yet. */
export function openModule(router: ImperativeRouter, { href, label }: ShellModule, replace = false): void {
  if (href === undefined) notify('info', `${label} is coming soon`);
  else if (replace) startAt(router, href);
  else router.push(href);
}
