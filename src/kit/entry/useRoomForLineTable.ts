import { useShellLayout } from '@/kit/shellLayout';

/** Whether a page has room for the lines of its document in a table. Otherwise, each is a card. */
export function useRoomForLineTable(): boolean {
  return useShellLayout().room >= 1000;
}
