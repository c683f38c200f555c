import { useEffect, type PropsWithChildren } from 'react';

import { api } from '@/client/http/api';

declare global {
  /** Only in builds made with EXPO_PUBLIC_GALLERY=1: journeys and measurements fill their shop through it. */
  var shopApi: typeof api | undefined;
}

/** Lets the page's scripts send requests while somebody has unlocked the device. */
export function JourneysShop({ children }: PropsWithChildren) {
  useEffect(() => {
    globalThis.shopApi = api;
    return () => {
      globalThis.shopApi = undefined;
    };
  }, []);
  return children;
}
