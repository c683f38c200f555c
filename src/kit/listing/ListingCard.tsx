import type { PropsWithChildren } from 'react';

import { Card } from '@/kit/Card';

/** The card of a list page, as large as the page has room for. */
export function ListingCard({ children }: PropsWithChildren) {
  return <Card style={{ flex: 1, margin: 12, overflow: 'hidden' }}>{children}</Card>;
}
