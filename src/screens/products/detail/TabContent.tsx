/*
 * Stands between a query and a tab's content, so a tab supplies just its wording and a function
 * that draws loaded rows.
 */
import type { ReactNode } from 'react';

import { EmptyState } from '@/kit/EmptyState';
import { ErrorState } from '@/kit/ErrorState';
import { LoadingState } from '@/kit/LoadingState';

interface TabContentProps<Row> {
  query: { data?: readonly Row[]; error: unknown; refetch: () => unknown };
  loading: string;
  empty: { title: string; subtitle: string };
  children: (rows: readonly Row[]) => ReactNode;
}

/** The rows of a tab, or a message in their place. */
export function TabContent<Row>({ query, loading, empty, children }: TabContentProps<Row>) {
  const { data, error, refetch } = query;
  // Data is checked before the error, so a query holding both still shows its rows instead of the
  // failure.
  if (data) return data.length === 0 ? <EmptyState {...empty} /> : children(data);
  if (error) return <ErrorState error={error} onRetry={() => void refetch()} />;
  return <LoadingState label={loading} />;
}
