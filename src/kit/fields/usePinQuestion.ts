import type { UseMutationResult } from '@tanstack/react-query';
import { useContext, useEffect, useState } from 'react';

import { LayerOpenContext } from '@/kit/sheets/Layer';

const SHORTEST = 4;

/** What `useWrite` returns. It also reports the result when the sheet has been closed in the meantime. */
export type PinWrite<Input, Result> = Pick<
  UseMutationResult<Result, Error, Input>,
  'mutate' | 'reset' | 'isPending' | 'isSuccess'
>;

/**
 * Asks for the PIN of somebody who may approve what the signed-in person may not do alone. A refusal empties the field.
 */
export function usePinQuestion<Input, Result>({ mutate, reset, isPending, isSuccess }: PinWrite<Input, Result>) {
  const [pin, setPin] = useState('');
  const open = useContext(LayerOpenContext);
  const isBusy = isPending || isSuccess;

  // An answer that arrives after the sheet was closed must not affect whatever is open by then.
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
