import { useEffect, useEffectEvent } from 'react';

import { hearScans } from './scans';
import type { StrayScansProps } from './StrayScans';

/** Hears what is scanned while no field has the focus, or into a field that takes no codes. */
export function StrayScans({ onScan }: StrayScansProps) {
  const hear = useEffectEvent(onScan);
  useEffect(() => hearScans((code) => hear(code)), []);
  return null;
}
