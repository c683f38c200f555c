import { useIsFocused } from 'expo-router';

import { useLayers } from '@/kit/sheets/layers';
import { StrayScans } from '@/platform/StrayScans';

/** Hears what is scanned on a page while nothing covers it, neither a sheet nor another page. */
export function PageScans({ onScan }: { onScan: (code: string) => void }) {
  const isCovered = useLayers((layers) => layers.some(({ open }) => open));
  return useIsFocused() && !isCovered && <StrayScans onScan={onScan} />;
}
