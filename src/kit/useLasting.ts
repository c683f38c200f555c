import { useEffect, useState } from 'react';

/** True once something has lasted for a while, since `turn` last changed: anything shorter would only flicker. */
export function useLasting(now: boolean, ms: number, turn = 0): boolean {
  const [lasted, setLasted] = useState<number | null>(null);
  useEffect(() => {
    if (!now) return undefined;
    const wait = setTimeout(() => setLasted(turn), ms);
    return () => {
      clearTimeout(wait);
      setLasted(null);
    };
  }, [now, ms, turn]);
  return now && lasted === turn;
}
