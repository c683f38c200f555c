import { useColorScheme } from '@/kit/theme/colorScheme';
import { DARK } from '@/kit/theme/tokens';

export const FACTS_BAND = '#FBFBFE';
export const HEAD_BAND = '#F8F8FC';

/** A faint light colour; in the dark scheme the colour of raised surfaces takes its place. */
export function useSubtle(light: string): string {
  return useColorScheme() === 'dark' ? DARK['color-surface-raised'] : light;
}
