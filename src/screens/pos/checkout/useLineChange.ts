import { useEffect, useEffectEvent, useState } from 'react';

import { useSyncStatus } from '@/client/register/useSyncStatus';

/**
 * Tells when the line goes or comes back after the opening of a checkout, unless `isSettled` finds it too late for
 * that. The result asks once more.
 */
export function useLineChange(isSettled: () => boolean, onChange: (online: boolean) => void): () => void {
  const [opened] = useState(() => useSyncStatus.getState().online);
  const follow = () => {
    const { online } = useSyncStatus.getState();
    if (online !== opened && !isSettled()) onChange(online);
  };
  const followLine = useEffectEvent(follow);
  useEffect(() => useSyncStatus.subscribe(() => followLine()), []);
  return follow;
}
