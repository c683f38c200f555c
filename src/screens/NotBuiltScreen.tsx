import { EmptyState } from '@/kit/EmptyState';

/** Stands at every path whose own screen is still to come. */
export function NotBuiltScreen() {
  return <EmptyState title="Not built yet" subtitle="This page comes with a later version of the app." />;
}
