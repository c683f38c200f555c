import { useShellUi } from './shellUi';

/** The width of the sidebar, open or as a strip of icons. */
export function useRailWidth(): number {
  return useShellUi((ui) => ui.collapsed) ? 64 : 244;
}
