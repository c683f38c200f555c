import { createContext, useContext } from 'react';

export interface ShellLayout {
  /** The tablet's frame is drawn: a sidebar and a top bar. */
  tablet: boolean;
  /** The phone's bottom tabs show. */
  tabs: boolean;
  topBar: boolean;
  /** The width that the menu leaves to a page. Larger letters leave less. */
  room: number;
}

/** Provided by the frame around the screens. Outside the frame there is nothing. */
export const ShellContext = createContext<ShellLayout>({ tablet: false, tabs: false, topBar: false, room: 0 });

export function useShellLayout(): ShellLayout {
  return useContext(ShellContext);
}
