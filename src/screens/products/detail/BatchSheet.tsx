import { useState } from 'react';

import type { BatchModel } from '@/client/products/lots';
import { useUpdateBatch } from '@/client/products/useProductStock';
import { DateField } from '@/kit/fields/DateField';
import { Input } from '@/kit/fields/Input';
import { RecordForm } from '@/kit/records/RecordForm';
import { Field } from '@/kit/fields/Field';
import { fmt } from '@/rules/fmt';

interface BatchSheetProps {
  productId: string;
  lot: BatchModel;
  onClose: () => void;
}

/** Corrects what was written on a lot. */
export function BatchSheet({ productId, lot: { id, lot, expiry: known, remaining }, onClose }: BatchSheetProps) {
  const write = useUpdateBatch(productId);
  const [lotNumber, setLotNumber] = useState(lot ?? '');
  const [expiry, setExpiry] = useState(known?.slice(0, 10) ?? '');
  return (
    <RecordForm
      title="Edit batch"
      place={`${fmt.qty(remaining)} remaining`}
      saveLabel="Save batch"
      blocked={false}
      saving={write.isPending}
      onSave={() => write.mutate({ id, lot: lotNumber, expiry }, { onSuccess: onClose })}
      onClose={onClose}
    >
      <Field label="Lot number">
        <Input autoCapitalize="characters" autoCorrect={false} value={lotNumber} onChangeText={setLotNumber} />
      </Field>
      <Field label="Expiry">
        <DateField clearable height={50} value={expiry} onChange={setExpiry} />
      </Field>
    </RecordForm>
  );
}
