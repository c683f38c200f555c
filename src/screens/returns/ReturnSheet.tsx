import type { ReturnDraft } from '@/client/orders/returns';
import { useProcessReturn, useReturnable } from '@/client/orders/useReturns';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { ErrorState } from '@/kit/ErrorState';
import { Field } from '@/kit/fields/Field';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { LoadingState } from '@/kit/LoadingState';
import { RecordForm } from '@/kit/records/RecordForm';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { Text } from '@/kit/Text';

import { isBeyond, isPicked, returnButton, withReason } from './returnDraft';
import { ReturnLine } from './ReturnLine';
import { creditActionsFor, RETURN_REASONS } from './returnWords';

interface ReturnSheetProps {
  /** What `newReturn` gives for the sale or order. The sheet is open while this is set. */
  start: ReturnDraft | null;
  onChange: (start: ReturnDraft | null) => void;
}

/** Takes goods back: which ones, in what condition, why, and how the money is returned. */
export function ReturnSheet({ start, onChange }: ReturnSheetProps) {
  const write = useProcessReturn();
  return (
    <RecordSheet name="return" start={start} onChange={onChange} maxHeight="92%" waits={write.isPending}>
      {(draft, close) => <ReturnForm start={draft} write={write} onClose={close} onDone={() => onChange(null)} />}
    </RecordSheet>
  );
}

interface ReturnFormProps {
  start: ReturnDraft;
  write: ReturnType<typeof useProcessReturn>;
  onClose: () => void;
  onDone: () => void;
}

function ReturnForm({ start, write, onClose, onDone }: ReturnFormProps) {
  const { source } = start;
  const { data: lines = [], error, isLoading, refetch } = useReturnable(source);
  const form = useForm({
    start,
    errors: (draft) => (isPicked(draft) && !lines.some((line) => isBeyond(draft, line)) ? {} : { picks: '' }),
    write,
    onSaved: onDone,
  });
  const { draft, set } = form;
  return (
    <RecordForm
      danger
      form={form}
      title="Return items"
      place={source.label}
      saveLabel={returnButton(draft, lines)}
      reconnect="Reconnect to process a return."
      onClose={onClose}
    >
      {isLoading && <LoadingState label="Loading items…" />}
      {error && lines.length === 0 && <ErrorState error={error} onRetry={() => void refetch()} />}
      {!isLoading && !error && lines.length === 0 && (
        <Text color="color-text-muted">Nothing left to return on this sale.</Text>
      )}
      {lines.length > 0 && (
        <>
          {lines.map((line) => (
            <ReturnLine
              key={line.id}
              line={line}
              draft={draft}
              onPick={(pick) => set(({ picks }) => ({ picks: { ...picks, [line.id]: pick } }))}
            />
          ))}
          <Field label="Reason">
            <ChoiceGroup
              look="chips"
              options={RETURN_REASONS}
              value={draft.reason}
              onChange={(reason) => set((current) => withReason(current, reason))}
            />
          </Field>
          <FormText form={form} name="notes" label="Notes" placeholder="Notes (optional)" />
          {source.kind === 'order' && (
            <Field label="Money back">
              <ChoiceGroup
                look="cards"
                perRow={1}
                options={creditActionsFor(source.invoiceStatus ?? null).options}
                value={draft.creditAction}
                onChange={(creditAction) => set({ creditAction })}
              />
            </Field>
          )}
          <Text size={12} color="color-text-muted">
            Damaged or expired items are not put back into stock.
          </Text>
        </>
      )}
    </RecordForm>
  );
}
