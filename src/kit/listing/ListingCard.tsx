import type { PropsWithChildren } from 'react';

import { Card } from '@/kit/Card';
import { useShellLayout } from '@/kit/shellLayout';

/** The card of a list page. It fills the page. */
export function ListingCard({ children }: PropsWithChildren) {
  const { tablet } = useShellLayout();
  return <Card style={{ flex: 1, margin: 12, marginTop: tablet ? 12 : 6, overflow: 'hidden' }}>{children}</Card>;
}
