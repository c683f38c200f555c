import type { UseQueryResult } from '@tanstack/react-query';
import { useState, type ReactNode } from 'react';

import { apiErrorMessage } from '@/client/http/errors';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { ErrorState } from '@/kit/ErrorState';

interface FreshRecordProps<Data> {
  query: Pick<UseQueryResult<Data>, 'data' | 'error' | 'isFetching' | 'refetch'>;
  /** Read when there is none, in place of the reason. */
  failure?: string;
  /** Draws its form. */
  children: (data: Data) => ReactNode;
}

/** Opens a record's form once the record is there as it is now, not as it once was. */
export function FreshRecord<Data>({ query, failure, children }: FreshRecordProps<Data>) {
  const { data, error, isFetching, refetch } = query;
  const [opened, setOpened] = useState(false);
  if (opened && data !== undefined) return children(data);
  if (isFetching) return <PageSkeleton />;
  if (error) return <ErrorState message={failure ?? apiErrorMessage(error)} onRetry={() => void refetch()} />;
  if (data !== undefined) setOpened(true);
  return <PageSkeleton />;
}
