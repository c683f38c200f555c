import { useEffect, useEffectEvent, useState } from 'react';

import { useSyncStatus } from '@/client/http/useSyncStatus';

/**
 * Reports when the connection goes or comes back after a checkout was opened, unless `isSettled` says that it is too
 * late for that. The returned function checks again.
 */
export function useConnectionChange(isSettled: () => boolean, onChange: (online: boolean) => void): () => void {
  const [opened] = useState(() => useSyncStatus.getState().online);
  const follow = () => {
    const { online } = useSyncStatus.getState();
    if (online !== opened && !isSettled()) onChange(online);
  };
  const followConnection = useEffectEvent(follow);
  useEffect(() => useSyncStatus.subscribe(() => followConnection()), []);
  return follow;
}
