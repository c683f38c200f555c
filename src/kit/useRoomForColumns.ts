import { useShellLayout } from './shellLayout';

/** Whether a page has room for rows in columns, or for a second column beside them: a small tablet only without its menu. */
export function useRoomForColumns(): boolean {
  const { tablet, room } = useShellLayout();
  return tablet && room >= 760;
}
