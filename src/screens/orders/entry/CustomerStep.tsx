import { useState } from 'react';

import type { CustomerSummary } from '@/client/customers/customers';
import { DateField } from '@/kit/fields/DateField';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { StepCard } from '@/kit/fields/StepCard';

import { CustomerBlock } from './CustomerBlock';
import { CustomerSheet } from './CustomerSheet';
import { deliveryDays, deliveryText, type OrderEntry } from './OrderEntry';

interface CustomerStepProps {
  entry: OrderEntry;
  total: number;
  tried: boolean;
  levelNameOf: (customer: CustomerSummary | null) => string;
  onPick: (customer: CustomerSummary) => void;
  onChange: (change: Partial<OrderEntry>) => void;
}

/** Who buys, and when they get it. */
export function CustomerStep({ entry, total, tried, levelNameOf, onPick, onChange }: CustomerStepProps) {
  const { customer, orderDate, deliverBy } = entry;
  const [picking, setPicking] = useState(false);
  const isEarly = (deliveryDays(entry) ?? 0) < 0;
  return (
    <StepCard n={1} title="Customer & schedule" sub="The customer sets the price level for every line">
      <Field req label="Customer">
        <CustomerBlock
          customer={customer}
          levelName={levelNameOf(customer)}
          total={total}
          bad={tried && customer === null}
          onOpen={() => setPicking(true)}
        />
      </Field>
      <Pair>
        <Field req label="Order date">
          <DateField bad={orderDate === ''} value={orderDate} onChange={(day) => onChange({ orderDate: day })} />
        </Field>
        <Field opt label="Deliver by" hint={deliveryText(entry)} error={isEarly ? 'Before the order date' : null}>
          <DateField clearable bad={isEarly} value={deliverBy} onChange={(day) => onChange({ deliverBy: day })} />
        </Field>
      </Pair>
      <CustomerSheet
        visible={picking}
        selectedId={customer?.id ?? null}
        levelNameOf={levelNameOf}
        onPick={(next) => {
          setPicking(false);
          onPick(next);
        }}
        onClose={() => setPicking(false)}
      />
    </StepCard>
  );
}
