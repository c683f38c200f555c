import { useRouter, type Href } from 'expo-router';

import { expectSecondTap } from '@/kit/sheets/SecondTapGuard';

/** Goes back to where a screen was opened from. After a reload there is no such page, and it goes to `start`. */
export function useGoBack(start: Href): () => void {
  const router = useRouter();
  return () => {
    expectSecondTap();
    if (router.canGoBack()) router.back();
    else router.replace(start);
  };
}
