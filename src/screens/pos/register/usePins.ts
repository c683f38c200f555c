import { useEffect, useState } from 'react';

import { getOfflineStack, useTerminalDamage } from '@/client/register/offlineStack';
import {
  pinCashMethod,
  pinSession,
  readPinnedCashMethod,
  readPinnedSession,
  type PinnedCashMethod,
} from '@/client/register/pins';
import { useMyActiveSession, usePaymentMethods } from '@/client/register/usePos';
import { shopOf } from '@/client/session/shopOf';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { isLocalBackend } from '@/rules/activeMode';
import type { PosSession } from '@/rules/records/PosSession';

interface Pins {
  shift: PosSession | null;
  cashMethod: PinnedCashMethod | null;
}

const NONE: Pins = { shift: null, cashMethod: null };

/** What the register needs to keep selling while the server can't be reached: each answer is stored for that. */
export function usePins(): Pins {
  const isOnlineMode = !isLocalBackend();
  const place = useTerminalAuth((session) => `${shopOf(session)}/${session.user?.id ?? ''}`);
  const { data: shift } = useMyActiveSession();
  const { data: methods } = usePaymentMethods(isOnlineMode);
  const cash = methods?.find(({ type }) => type === 'cash');
  const { isDamaged } = useTerminalDamage();
  const [pins, setPins] = useState({ place: '', ...NONE });
  useEffect(() => {
    if (!isOnlineMode || isDamaged) return undefined;
    let isLate = false;
    keepPins(shift, cash).then(
      (kept) => !isLate && setPins({ place, ...kept }),
      () => {},
    );
    return () => {
      isLate = true;
    };
  }, [isOnlineMode, place, shift, cash, isDamaged]);
  return pins.place === place ? pins : NONE;
}

async function keepPins(shift: PosSession | null | undefined, cash: PinnedCashMethod | undefined): Promise<Pins> {
  const { store } = await getOfflineStack();
  if (shift !== undefined) await pinSession(store, shift);
  if (cash) await pinCashMethod(store, cash);
  return { shift: await readPinnedSession(store), cashMethod: await readPinnedCashMethod(store) };
}
