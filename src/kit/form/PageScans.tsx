import { useIsFocused } from 'expo-router';

import { useLayers } from '@/kit/sheets/layers';
import { warn } from '@/platform/notices';
import { StrayScans } from '@/platform/StrayScans';

interface PageScansProps {
  onScan: (code: string) => void;
  /** How many of the open sheets are part of the page. */
  ownSheets?: number;
  nameOf?: (code: string) => string | undefined;
}

/**
 * Takes what is scanned on a page outside of its fields for codes. Whoever scans looks at the goods, and must hear of it
 * if a sheet is in the way.
 */
export function PageScans({ onScan, ownSheets = 0, nameOf }: PageScansProps) {
  const sheets = useLayers((layers) => layers.filter(({ open }) => open).length);
  const refuse = (code: string) => {
    const name = nameOf?.(code) ?? 'What you scanned';
    warn(`${name} was not added`, 'Finish here, then scan it again.');
  };
  return useIsFocused() && <StrayScans sheets={sheets} onScan={sheets === ownSheets ? onScan : refuse} />;
}
