import { useEffect, useState } from 'react';

import { productNameExists } from '@/client/products/products';
import { useSyncStatus } from '@/client/register/useSyncStatus';

const PAUSE_MS = 400;

/** Whether another product has this name, as far as is known. */
export function useNameTaken(name: string, id?: string): boolean {
  const online = useSyncStatus((status) => status.online);
  const [taken, setTaken] = useState<string | null>(null);
  const wanted = name.trim();

  useEffect(() => {
    if (wanted.length < 2 || !online) return undefined;
    let isCurrent = true;
    const pause = setTimeout(() => {
      // Saving refuses a taken name too.
      const asked = productNameExists(wanted, id).catch(() => false);
      void asked.then((exists) => isCurrent && setTaken(exists ? wanted : null));
    }, PAUSE_MS);
    return () => {
      isCurrent = false;
      clearTimeout(pause);
    };
  }, [wanted, id, online]);

  return online && taken === wanted;
}
