import { PixelRatio } from 'react-native';

import { useWindowSize } from '@/platform/useWindowSize';

/** Few lines fit into it: as on a phone held sideways, or with very large letters. */
export function useLowWindow(): boolean {
  return useWindowSize().height / PixelRatio.getFontScale() < 480;
}
