/*
 * Opens the product form blank or filled from a stored product, depending on whether the route has
 * an id; title and required permission follow the same test.
 */
import { useLocalSearchParams } from 'expo-router';

import { EMPTY_FORM, formFromProduct } from '@/client/products/products';
import { useProductOne } from '@/client/products/useProducts';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { FreshRecord } from '@/kit/records/FreshRecord';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { ProductForm } from './ProductForm';

export function ProductFormScreen() {
  const { id, from } = useLocalSearchParams<{ id?: string; from?: string }>();
  // A from value of receipt counts for a new product alone; with an id it is ignored.
  return (
    <OnlineScreen
      title={id ? 'Edit product' : 'New product'}
      needs={id ? 'products.update' : 'products.create'}
      skeleton={<PageSkeleton />}
    >
      {id ? <KnownProduct id={id} /> : <ProductForm start={EMPTY_FORM} forReceipt={from === 'receipt'} />}
    </OnlineScreen>
  );
}

/**
 * A component of its own so that useProductOne runs just when there is an id, as hooks can't be
 * called conditionally.
 */
function KnownProduct({ id }: { id: string }) {
  return (
    <FreshRecord query={useProductOne(id)} failure="Could not load this product.">
      {(product) => <ProductForm start={formFromProduct(product)} />}
    </FreshRecord>
  );
}
