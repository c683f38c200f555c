import { create } from 'zustand';

interface ShellUi {
  /** The menu sections that are open, by key. */
  opened: Readonly<Record<string, boolean>>;
  /** The tablet's sidebar is reduced to a narrow strip of icons. */
  collapsed: boolean;
  /** The menu beside the narrow sidebar, and the vertical position of its icon. */
  flyout: { key: string; y: number } | null;
  sheet: 'account' | 'notif' | null;
  toggleAcc: (key: string) => void;
  /** Closes all others. */
  openOnly: (key?: string) => void;
  toggleCollapsed: () => void;
  setFlyout: (flyout: ShellUi['flyout']) => void;
  setSheet: (sheet: ShellUi['sheet']) => void;
}

/** The state that the parts of the frame share. It lives as long as the app runs. */
export const useShellUi = create<ShellUi>()((set) => ({
  opened: {},
  collapsed: false,
  flyout: null,
  sheet: null,
  toggleAcc: (key) => set(({ opened }) => ({ opened: { ...opened, [key]: !opened[key] } })),
  openOnly: (key) => set({ opened: key === undefined ? {} : { [key]: true } }),
  toggleCollapsed: () => set(({ collapsed }) => ({ collapsed: !collapsed, flyout: null })),
  setFlyout: (flyout) => set({ flyout }),
  setSheet: (sheet) => set({ sheet }),
}));
