import type { PropsWithChildren } from 'react';

import { Card as Surface } from '@/kit/Card';

interface CardProps extends PropsWithChildren {
  pad?: number;
  gap?: number;
  /** Grows to fill its container. */
  fill?: boolean;
}

/** A surface that stacks what it holds. */
export function Card({ pad = 14, gap = 10, fill = false, children }: CardProps) {
  return <Surface style={{ flexGrow: fill ? 1 : 0, gap, padding: pad }}>{children}</Surface>;
}
