import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { useStore } from 'zustand';

import type { CatalogLot } from '@/rules/records/PosCatalogProduct';

import { catalog } from './offlineStack';

/** What the register sells from, by name, and its discount types. */
export function useCatalog() {
  return useStore(catalog.lists);
}

const NO_LOTS: readonly CatalogLot[] = [];

/** The lots that a product, or its variant, can be sold from at the moment. */
export function useLots({ productId, variantId }: { productId: string; variantId: string | null }) {
  return useStore(catalog.lists, ({ products }) => {
    const product = products.find(({ id }) => id === productId);
    return (product?.variants.find(({ id }) => id === variantId) ?? product)?.batches ?? NO_LOTS;
  });
}

/** Keeps the copy in step for as long as the app's screens are up. */
export function useCatalogSync(period = 15_000): void {
  useEffect(() => {
    void catalog.sync();
    const timer = setInterval(() => void catalog.sync(), period);
    const returning = AppState.addEventListener('change', (state) => {
      if (state === 'active') void catalog.sync();
    });
    return () => {
      clearInterval(timer);
      returning.remove();
    };
  }, [period]);
}

/**
 * Goods that were received a moment ago must be available for sale. Returns whether the whole catalogue has been read.
 */
export function useFreshCatalogue(): boolean {
  const focused = useIsFocused();
  const [synced, setSynced] = useState(false);
  useEffect(() => {
    if (focused) void catalog.sync().then((complete) => complete && setSynced(true));
  }, [focused]);
  return synced;
}

/** Updates these products at once, without making anybody wait. */
export function refreshSoldProducts(productIds: readonly string[]): void {
  void catalog.refreshProducts(productIds);
}

/** For writes that change what the register has a copy of: it is read again at once, without making anybody wait. */
export function selling<Sent extends unknown[], Result>(write: (...sent: Sent) => Promise<Result>) {
  return async (...sent: Sent) => {
    const result = await write(...sent);
    void catalog.sync();
    return result;
  };
}
