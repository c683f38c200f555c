import { useLayoutEffect, useRef, useState } from 'react';

/**
 * One function that never changes and calls the latest version, so that components which receive it needn't be redrawn.
 */
export function useSteady<Input, Result = void>(act: (input: Input) => Result): (input: Input) => Result {
  const latest = useRef(act);
  useLayoutEffect(() => {
    latest.current = act;
  });
  const [steady] = useState(() => (input: Input) => latest.current(input));
  return steady;
}
