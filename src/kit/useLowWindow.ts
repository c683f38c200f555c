import { useWindowSize } from '@/platform/useWindowSize';

/** As of a phone held sideways. */
export function useLowWindow(): boolean {
  return useWindowSize().height < 480;
}
