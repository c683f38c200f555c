import { useIsFocused } from 'expo-router';

import { findByCode } from '@/client/register/catalogueList';
import { useLayers } from '@/kit/sheets/layers';
import { notify } from '@/platform/notices';
import { StrayScans } from '@/platform/StrayScans';
import type { PosCatalogProduct } from '@/rules/records/PosCatalogProduct';

interface RegisterScansProps {
  products: readonly PosCatalogProduct[];
  /** The cart is open as a sheet. */
  cartOpen: boolean;
  onScan: (code: string) => void;
}

/**
 * Takes what is scanned outside of the search. Whoever scans looks at the goods, and must hear of it if a sheet is in
 * the way.
 */
export function RegisterScans({ products, cartOpen, onScan }: RegisterScansProps) {
  const sheets = useLayers((layers) => layers.filter(({ open }) => open).length);
  const refuse = (code: string) => {
    const name = findByCode(products, code)?.name ?? 'What you scanned';
    notify('error', `${name} was not added`, 'Finish here, then scan it again.');
  };
  const reachesCart = sheets === (cartOpen ? 1 : 0);
  return useIsFocused() && <StrayScans sheets={sheets} onScan={reachesCart ? onScan : refuse} />;
}
