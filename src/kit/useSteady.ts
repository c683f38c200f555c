import { useLayoutEffect, useRef, useState } from 'react';

/** One function for good, which calls the latest one: what it is handed to needn't be drawn anew. */
export function useSteady<Input, Result = void>(act: (input: Input) => Result): (input: Input) => Result {
  const latest = useRef(act);
  useLayoutEffect(() => {
    latest.current = act;
  });
  const [steady] = useState(() => (input: Input) => latest.current(input));
  return steady;
}
