import { useLayoutEffect, useState } from 'react';

/**
 * What a field shows: its value, but what was typed for one drawing after each key. In a sheet, the value only follows
 * then. Android would show the old text meanwhile, and forget where the caret was.
 */
export function useTypedFirst(value: string | undefined): [string | undefined, (typed: string) => void] {
  const [typed, setTyped] = useState<string | null>(null);
  useLayoutEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- the second drawing is what this is for
    if (typed !== null) setTyped(null);
  }, [typed]);
  return [value === undefined ? value : (typed ?? value), setTyped];
}
