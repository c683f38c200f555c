import { ChangeGuard } from '@/kit/SecondTapGuard';

interface ListingGuardProps {
  /** Another text whenever the same rows may have moved. */
  view: string;
  ids: readonly string[];
}

/** Lies over the rows of a list. */
export function ListingGuard({ view, ids }: ListingGuardProps) {
  return <ChangeGuard shown={ids.length > 0 ? [view, ...ids].join() : ''} />;
}
