import { createContext, useContext } from 'react';

export interface ShellLayout {
  /** The tablet's frame is drawn: a sidebar and a top bar. */
  tablet: boolean;
  /** The phone's bottom tabs show. */
  tabs: boolean;
  topBar: boolean;
}

/** Provided by the frame around the screens. Outside the frame all flags are off. */
export const ShellContext = createContext<ShellLayout>({ tablet: false, tabs: false, topBar: false });

export function useShellLayout(): ShellLayout {
  return useContext(ShellContext);
}
