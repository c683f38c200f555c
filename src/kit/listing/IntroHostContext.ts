import { createContext, type ReactNode } from 'react';

export interface Intro {
  desc: string;
  actions?: ReactNode;
}

/** Set by a frame that shows a page's description and actions in its own header. The function must never change. */
export const IntroHostContext = createContext<((intro: Intro) => void) | null>(null);
