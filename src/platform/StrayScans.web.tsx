import { useEffect, useEffectEvent } from 'react';

import { hearStrayScans } from './scannerKeys.web';

/** Hears what a scanner types while no field has the focus. */
export function StrayScans({ onScan }: { onScan: (code: string) => void }) {
  const hear = useEffectEvent(onScan);
  useEffect(() => hearStrayScans((code) => hear(code)), []);
  return null;
}
