import { useState } from 'react';

import type { CustomerSummary } from '@/client/customers/customers';
import type { Option } from '@/client/inventory/goodsReceipts';
import { DateField } from '@/kit/fields/DateField';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { Select } from '@/kit/fields/Select';
import { StepCard } from '@/kit/fields/StepCard';
import { PickSheet } from '@/kit/picker/PickSheet';
import { isNoDate } from '@/rules/dateDigits';

import { CustomerBlock } from './CustomerBlock';
import { CustomerSheet } from './CustomerSheet';
import { deliveryDays, deliveryText, type OrderEntry } from './OrderEntry';

const BRANCH_DEFAULT = 'Branch default';

interface CustomerStepProps {
  entry: OrderEntry;
  /** To ship from. */
  warehouses: readonly Option[];
  total: number;
  tried: boolean;
  levelNameOf: (customer: CustomerSummary | null) => string;
  onPick: (customer: CustomerSummary) => void;
  onChange: (change: Partial<OrderEntry>) => void;
}

/** Who buys, and when they get it. */
export function CustomerStep(props: CustomerStepProps) {
  const { entry, warehouses, total, tried, levelNameOf, onPick, onChange } = props;
  const { customer, orderDate, deliverBy, warehouseId } = entry;
  const [picking, setPicking] = useState<'customer' | 'warehouse' | null>(null);
  const close = () => setPicking(null);
  const isEarly = (deliveryDays(entry) ?? 0) < 0;
  return (
    <StepCard n={1} title="Customer & schedule" sub="The customer sets the price level for every line">
      <Field req label="Customer">
        <CustomerBlock
          customer={customer}
          levelName={levelNameOf(customer)}
          total={total}
          bad={tried && customer === null}
          onOpen={() => setPicking('customer')}
        />
      </Field>
      <Pair>
        <Field req label="Order date">
          <DateField
            bad={orderDate === '' || (tried && isNoDate(orderDate))}
            value={orderDate}
            onChange={(day) => onChange({ orderDate: day })}
          />
        </Field>
        <Field opt label="Deliver by" hint={deliveryText(entry)} error={isEarly ? 'Before the order date' : null}>
          <DateField
            clearable
            bad={isEarly || (tried && isNoDate(deliverBy))}
            value={deliverBy}
            onChange={(day) => onChange({ deliverBy: day })}
          />
        </Field>
      </Pair>
      {warehouses.length > 1 && (
        <Field label="Ship from" hint="Stock shown is for this branch">
          <Select
            value={warehouses.find(({ id }) => id === warehouseId)?.name ?? BRANCH_DEFAULT}
            onPress={() => setPicking('warehouse')}
          />
        </Field>
      )}
      <PickSheet
        visible={picking === 'warehouse'}
        title="Ship from"
        searchable={false}
        items={[{ id: '', label: BRANCH_DEFAULT }, ...warehouses.map(({ id, name }) => ({ id, label: name }))]}
        value={warehouseId}
        onPick={(id) => onChange({ warehouseId: id })}
        onClose={close}
      />
      <CustomerSheet
        visible={picking === 'customer'}
        selectedId={customer?.id ?? null}
        levelNameOf={levelNameOf}
        onPick={(next) => {
          close();
          onPick(next);
        }}
        onClose={close}
      />
    </StepCard>
  );
}
