import { useEffect, useEffectEvent, useState } from 'react';

import { useSyncStatus } from '@/client/http/useSyncStatus';

/**
 * Reports when the connection goes or comes back after a checkout was opened, unless `isSettled` says that it is too
 * late for that. The returned function checks again, and returns whether there was something to report.
 */
export function useConnectionChange(isSettled: () => boolean, onChange: (online: boolean) => void): () => boolean {
  const [opened] = useState(() => useSyncStatus.getState().online);
  const follow = () => {
    const { online } = useSyncStatus.getState();
    const reports = online !== opened && !isSettled();
    if (reports) onChange(online);
    return reports;
  };
  const followConnection = useEffectEvent(follow);
  useEffect(() => useSyncStatus.subscribe(() => followConnection()), []);
  return follow;
}
