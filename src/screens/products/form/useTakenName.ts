import { useEffect } from 'react';

import { isUnanswered } from '@/client/cache/sendTry';
import { productNameExists } from '@/client/products/products';
import { useSyncStatus } from '@/client/http/useSyncStatus';

const PAUSE_MS = 400;

/** The typed name if another product has it, or an empty text if it is free. */
export function useTakenName(name: string, id: string | undefined, tell: (taken: string) => void): void {
  const online = useSyncStatus((status) => status.online);
  const wanted = name.trim();

  useEffect(() => {
    if (wanted.length < 2 || !online) return undefined;
    let isCurrent = true;
    const pause = setTimeout(() => {
      // Saving checks this again.
      const asked = productNameExists(wanted, id).catch(() => false);
      // After a lost answer, the product with this name may be the very one that is sent again.
      void asked.then((exists) => isCurrent && tell(exists && !isUnanswered('product') ? wanted : ''));
    }, PAUSE_MS);
    return () => {
      isCurrent = false;
      clearTimeout(pause);
    };
  }, [wanted, id, online, tell]);
}
