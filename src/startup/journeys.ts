import { api } from '@/client/http/api';

declare global {
  /** Only in builds made with EXPO_PUBLIC_GALLERY=1: journeys and measurements fill their shop through it. */
  var shopApi: typeof api | undefined;
}

globalThis.shopApi = api;
