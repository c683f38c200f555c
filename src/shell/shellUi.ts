import { create } from 'zustand';

interface ShellUi {
  /** The menu sections that are open, by key. */
  opened: Readonly<Record<string, boolean>>;
  /** The tablet's sidebar is a narrow strip of icons. */
  collapsed: boolean;
  /** The menu beside the narrow sidebar, and where in the window its icon begins. */
  flyout: { key: string; y: number } | null;
  /** Where the sidebar stands in the window. */
  rail: { x: number; y: number; w: number; h: number } | null;
  sheet: 'account' | 'notif' | null;
  toggleAcc: (key: string) => void;
  /** Leaves at most this one open. */
  openOnly: (key?: string) => void;
  toggleCollapsed: () => void;
  setFlyout: (flyout: ShellUi['flyout']) => void;
  setRail: (rail: ShellUi['rail']) => void;
  setSheet: (sheet: ShellUi['sheet']) => void;
}

/** What the parts of the frame share. It lives as long as the app runs. */
export const useShellUi = create<ShellUi>()((set) => ({
  opened: {},
  collapsed: false,
  flyout: null,
  rail: null,
  sheet: null,
  toggleAcc: (key) => set(({ opened }) => ({ opened: { ...opened, [key]: !opened[key] } })),
  openOnly: (key) => set({ opened: key === undefined ? {} : { [key]: true } }),
  toggleCollapsed: () => set(({ collapsed }) => ({ collapsed: !collapsed, flyout: null })),
  setFlyout: (flyout) => set({ flyout }),
  setRail: (rail) => set({ rail }),
  setSheet: (sheet) => set({ sheet }),
}));
