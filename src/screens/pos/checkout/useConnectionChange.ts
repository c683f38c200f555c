import { useEffect, useEffectEvent, useState } from 'react';

import { useSyncStatus } from '@/client/http/useSyncStatus';

/**
 * Tells when the connection goes or comes back after the opening of a checkout, unless `isSettled` finds it too late for
 * that. The result asks once more.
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
