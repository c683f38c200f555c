import { useRouter, type Href } from 'expo-router';

import { expectSecondTap } from '@/kit/sheets/SecondTapGuard';

/** Leaves a screen the way it was opened. After a reload nothing lies behind it: then it leads to `start`. */
export function useGoBack(start: Href): () => void {
  const router = useRouter();
  return () => {
    expectSecondTap();
    if (router.canGoBack()) router.back();
    else router.replace(start);
  };
}
