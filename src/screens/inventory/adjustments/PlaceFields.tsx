import { useEffect } from 'react';

import { useFresh } from '@/client/cache/useFresh';
import { useProductInventory } from '@/client/products/useProductStock';
import { useWarehouses } from '@/client/inventory/useReceiving';
import { Choice } from '@/kit/fields/Choice';
import { Field } from '@/kit/fields/Field';

import { fullestWarehouse, type AdjustmentStepProps } from './newAdjustment';

/** The variant of the picked product, and its warehouse. */
export function PlaceFields({ form, variants }: AdjustmentStepProps) {
  const { draft, set, errorOf } = form;
  const { productId, variantId, warehouseId } = draft;
  const { data: warehouses = [] } = useWarehouses();
  const stock = useFresh(useProductInventory(productId, true, 0)) ?? [];
  const likely = fullestWarehouse(stock, warehouses);

  useEffect(() => {
    if (warehouseId === '' && likely !== '') set({ warehouseId: likely });
  }, [warehouseId, likely, set]);

  return (
    <>
      {variants && variants.length > 0 && (
        <Field req label="Variant">
          <Choice
            placeholder="Select variant…"
            bad={variantId === null}
            value={variantId ?? ''}
            options={variants.flatMap(({ id, name, barcode, sku, isActive }) =>
              isActive ? [{ id, label: name, sub: barcode ?? sku ?? undefined }] : [],
            )}
            onPick={(id) => set({ variantId: id, counts: {}, batchId: null })}
          />
        </Field>
      )}
      <Field req label="Warehouse" error={errorOf('warehouseId')}>
        <Choice
          placeholder="Select warehouse…"
          value={warehouseId}
          options={warehouses.map(({ id, name }) => ({ id, label: name }))}
          onPick={(id) => set({ warehouseId: id, counts: {}, batchId: null })}
        />
      </Field>
    </>
  );
}
