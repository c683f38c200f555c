import type { RefObject } from 'react';
import type { View } from 'react-native';

/** Android tells an app what a field holds, and not the keys that came to it. */
export function useMisplacedScans<T>(
  _view: RefObject<View | null>,
  _look: () => T,
  _take: (code: string, before: T) => boolean,
): void {}
