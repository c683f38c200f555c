import { ChangeGuard } from '@/kit/SecondTapGuard';

import type { ListingToolsProps } from './ListingTools';

interface ListingGuardProps extends Pick<ListingToolsProps, 'tags'> {
  ids: readonly string[];
}

/** Lies over the rows of a list. The tags above them move them, too. */
export function ListingGuard({ tags, ids }: ListingGuardProps) {
  return <ChangeGuard shown={ids.length > 0 ? [...(tags ?? []).map(({ label }) => label), ...ids].join() : ''} />;
}
