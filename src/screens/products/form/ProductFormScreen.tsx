import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';

import type { ProductModel } from '@/client/products/ProductModel';
import { useProductOne } from '@/client/products/useProducts';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { ErrorState } from '@/kit/ErrorState';
import { OnlineScreen } from '@/shell/OnlineScreen';

import { editedProduct, NEW_PRODUCT } from './pricing';
import { ProductForm } from './ProductForm';

export function ProductFormScreen() {
  const { id, from } = useLocalSearchParams<{ id?: string; from?: string }>();
  return (
    <OnlineScreen
      title={id ? 'Edit product' : 'New product'}
      needs={id ? 'products.update' : 'products.create'}
      skeleton={<PageSkeleton />}
    >
      {id ? <StoredProductForm id={id} /> : <ProductForm initial={NEW_PRODUCT} forReceipt={from === 'receipt'} />}
    </OnlineScreen>
  );
}

/** Opens with the product as it is now, not as it once was; what comes later overwrites nothing that was typed. */
function StoredProductForm({ id }: { id: string }) {
  const { data, isFetching, isError, refetch } = useProductOne(id);
  const [product, setProduct] = useState<ProductModel | null>(null);
  if (product === null && data && !isFetching) setProduct(data);

  if (product) return <ProductForm id={id} initial={editedProduct(product)} />;
  if (isError && !isFetching) {
    return <ErrorState message="Could not load this product." onRetry={() => void refetch()} />;
  }
  return <PageSkeleton />;
}
