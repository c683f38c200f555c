import { useRouter, type Href } from 'expo-router';

import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { refusedModule } from '@/shell/menu/navigation';

import { useOwnPage } from './useOwnPage';

/**
 * Goes back to where a screen was opened from. After a reload there is no such page, and it goes to `start`, or to the
 * dashboard if the role doesn't allow that page.
 */
export function useGoBack(start: Href): () => void {
  const router = useRouter();
  const leavePage = useOwnPage();
  return () =>
    leavePage(() => {
      const path = typeof start === 'string' ? start : start.pathname;
      if (router.canGoBack()) router.back();
      else router.replace(refusedModule(useTerminalAuth.getState().user, path) ? '/online/dashboard' : start);
    });
}
