import type { UseMutationResult } from '@tanstack/react-query';
import { useContext, useEffect, useState } from 'react';

import { LayerOpenContext } from '@/kit/sheets/Layer';

const SHORTEST = 4;

/** What `useWrite` gives. It tells how it went, also when the sheet has been closed meanwhile. */
export type PinWrite<Input, Result> = Pick<
  UseMutationResult<Result, Error, Input>,
  'mutate' | 'reset' | 'isPending' | 'isSuccess'
>;

/** The PIN of somebody who allows what the signed-in person may not do alone. A refusal empties its field. */
export function usePinQuestion<Input, Result>({ mutate, reset, isPending, isSuccess }: PinWrite<Input, Result>) {
  const [pin, setPin] = useState('');
  const open = useContext(LayerOpenContext);
  const isBusy = isPending || isSuccess;

  // An answer that comes after the sheet was closed must not act on what is open then.
  useEffect(() => (open ? undefined : reset()), [open, reset]);

  return {
    pin,
    setPin,
    isShort: pin.length < SHORTEST,
    isBusy,
    send: (input: Input, onAllowed: (result: Result) => void, onRefused?: (error: Error) => void) => {
      if (isBusy) return;
      mutate(input, {
        onSuccess: onAllowed,
        onError: (error) => {
          setPin('');
          onRefused?.(error);
        },
      });
    },
  };
}
