import { useState, type ReactNode } from 'react';

import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { ErrorState } from '@/kit/ErrorState';

export interface FreshQuery<Data> {
  data: Data | undefined;
  error: Error | null;
  isFetching: boolean;
  refetch: () => unknown;
}

interface FreshRecordProps<Data> {
  query: FreshQuery<Data>;
  /** Shown if there is no such record. */
  failure?: string;
  /** Shown above until the form is there, which has a title of its own. */
  head?: ReactNode;
  /** Draws the form of the record. */
  children: (data: Data) => ReactNode;
}

/** Opens a record's form only once its current version has been read, never an old copy. */
export function FreshRecord<Data>({ query, failure, head, children }: FreshRecordProps<Data>) {
  const { data, error, isFetching, refetch } = query;
  const [opened, setOpened] = useState(false);
  if (opened && data !== undefined) return children(data);
  if (!isFetching && data !== undefined && !error) setOpened(true);
  return (
    <>
      {head}
      {error && !isFetching ? (
        <ErrorState error={error} message={failure} onRetry={() => void refetch()} />
      ) : (
        <PageSkeleton />
      )}
    </>
  );
}
