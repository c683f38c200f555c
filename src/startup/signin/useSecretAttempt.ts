import { useEffect, useState } from 'react';

import { LockedOutError } from '@/localapi/people/throttle';
import { useAttempt } from '@/startup/useAttempt';

/** An attempt with a secret. After too many wrong ones it rests, and says for how long. */
export function useSecretAttempt() {
  const { busy, failure, setFailure, attempt } = useAttempt();
  const [rest, setRest] = useState<{ from: number; until: number } | null>(null);
  const [left, setLeft] = useState<number | null>(null);

  useEffect(() => {
    if (rest === null) return undefined;
    const timer = setInterval(() => {
      const now = Date.now();
      setLeft(Math.ceil((rest.until - now) / 1000));
      // If the clock was set back, the next attempt tells how long the rest is now.
      if (now >= rest.from && now < rest.until) return;
      setRest(null);
      setFailure(null);
    }, 1000);
    return () => clearInterval(timer);
  }, [rest, setFailure]);

  const forget = () => {
    setRest(null);
    setFailure(null);
  };
  const attemptSecret = (check: () => Promise<string | void>) =>
    attempt(async () => {
      try {
        return await check();
      } catch (error) {
        if (error instanceof LockedOutError) {
          setLeft(null);
          const from = Date.now();
          setRest({ from, until: from + error.retryAfterSec * 1000 });
        }
        throw error;
      }
    });
  const counts = rest !== null && left !== null;
  return {
    busy,
    rests: rest !== null,
    /** Why the last one failed. A text that counts down is said aloud only at first. */
    failure: { text: counts ? new LockedOutError(left).message : failure, silent: counts },
    forget,
    attempt: attemptSecret,
  };
}
