import { useEffect, useState } from 'react';

import { LockedOutError } from '@/localapi/people/throttle';
import { useAttempt } from '@/startup/useAttempt';

/** An attempt with a secret. After too many wrong ones it rests, and says for how long. */
export function useSecretAttempt() {
  const { busy, failure, setFailure, attempt } = useAttempt();
  const [until, setUntil] = useState<number | null>(null);
  const [left, setLeft] = useState<number | null>(null);

  useEffect(() => {
    if (until === null) return undefined;
    const timer = setInterval(() => {
      const seconds = Math.ceil((until - performance.now()) / 1000);
      setLeft(seconds);
      if (seconds > 0) return;
      setUntil(null);
      setFailure(null);
    }, 1000);
    return () => clearInterval(timer);
  }, [until, setFailure]);

  const forget = () => {
    setUntil(null);
    setFailure(null);
  };
  const attemptSecret = (check: () => Promise<string | void>) =>
    attempt(async () => {
      try {
        return await check();
      } catch (error) {
        if (error instanceof LockedOutError) {
          setLeft(null);
          setUntil(performance.now() + error.retryAfterSec * 1000);
        }
        throw error;
      }
    });
  const counts = until !== null && left !== null;
  return {
    busy,
    rests: until !== null,
    /** Why the last one failed. A text that counts down is said aloud only at first. */
    failure: { text: counts ? new LockedOutError(left).message : failure, silent: counts },
    forget,
    attempt: attemptSecret,
  };
}
