import type { ReactNode } from 'react';

import { Card } from '@/kit/Card';
import { Bone } from '@/kit/display/Bone';
import { ErrorState } from '@/kit/ErrorState';

interface LoadedProps<Data> {
  q: { data: Data | undefined; error: unknown; refetch: () => unknown };
  children: (data: Data) => ReactNode;
}

/** Draws the result of a query, and keeps it while the query asks again or after a refresh has failed. */
export function Loaded<Data>({ q: { data, error, refetch }, children }: LoadedProps<Data>) {
  if (data !== undefined) return children(data);
  if (error) return <ErrorState error={error} onRetry={() => void refetch()} />;
  return (
    <Card style={{ gap: 10, padding: 14 }}>
      <Bone height={34} />
      <Bone height={34} />
      <Bone height={34} />
    </Card>
  );
}
