import { useWindowDimensions } from 'react-native';

/** Changes with the device's settings for the size of its letters and of everything on its display. */
export function useDisplayScale(): string {
  const { scale, fontScale } = useWindowDimensions();
  return `${scale} ${fontScale}`;
}
