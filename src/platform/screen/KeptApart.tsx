import type { PropsWithChildren } from 'react';

/** For the parts of a long form. Android lays out only what has changed by itself. */
export function KeptApart({ children }: PropsWithChildren) {
  return children;
}
