import type { PropsWithChildren } from 'react';

interface PageRegionProps extends PropsWithChildren {
  name: string;
  /** Whether no other page lies over it. */
  shown: boolean;
}

/** Tells that another page shows. Android does so by itself. */
export function PageRegion({ children }: PageRegionProps) {
  return children;
}
