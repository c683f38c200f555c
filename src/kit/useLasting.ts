import { useEffect, useState } from 'react';

/** True once something has lasted for a while: anything shorter would only flicker. */
export function useLasting(now: boolean, ms: number): boolean {
  const [lasted, setLasted] = useState(false);
  useEffect(() => {
    if (!now) return undefined;
    const wait = setTimeout(() => setLasted(true), ms);
    return () => {
      clearTimeout(wait);
      setLasted(false);
    };
  }, [now, ms]);
  return now && lasted;
}
