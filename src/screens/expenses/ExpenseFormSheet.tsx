import { useCreateExpense, useExpenseCategories } from '@/client/expenses/useExpenses';
import { useMyActiveSession, usePaymentMethods } from '@/client/register/usePos';
import { userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { Note } from '@/kit/display/Note';
import { SumRow } from '@/kit/display/SumRow';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { ErrorState } from '@/kit/ErrorState';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { FormMoney } from '@/kit/form/FormMoney';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { RecordSheet } from '@/kit/records/RecordSheet';
import { isLocalBackend } from '@/rules/activeMode';
import { decimalDigits } from '@/rules/decimalDigits';
import { fmt } from '@/rules/fmt';

import {
  EXPENSE_DAYS,
  expenseErrors,
  expenseOf,
  isDrawerMoney,
  methodOf,
  totalOf,
  type ExpenseDraft,
} from './newExpense';

interface ExpenseFormSheetProps {
  /** What `newExpense` makes. The sheet is open while there is one. */
  start: ExpenseDraft | null;
  onChange: (start: ExpenseDraft | null) => void;
  onCreated: () => void;
}

/** Records what the shop pays, out of the drawer or otherwise. */
export function ExpenseFormSheet({ start, onChange, onCreated }: ExpenseFormSheetProps) {
  const around = useSurroundings();
  const write = useCreateExpense((draft: ExpenseDraft, at) => expenseOf(draft, around, at));
  const done = () => {
    onChange(null);
    onCreated();
  };
  return (
    <RecordSheet name="expense" start={start} onChange={onChange} maxHeight="92%" waits={write.isPending}>
      {(draft, close) => <ExpenseForm start={draft} around={around} write={write} onClose={close} onDone={done} />}
    </RecordSheet>
  );
}

function useSurroundings() {
  const methods = usePaymentMethods();
  const session = useMyActiveSession();
  const mayHaveShift = useTerminalAuth(({ user }) => userHasPermission(user, 'pos.session.read'));
  const shift = mayHaveShift ? session.data : null;
  return {
    methods: methods.data,
    shiftId: shift && shift.id,
    /** Why something of it isn't known. */
    error: (methods.data ? null : methods.error) ?? (shift === undefined ? session.error : null),
    readAgain: () => {
      if (!methods.data) void methods.refetch();
      if (shift === undefined) void session.refetch();
    },
  };
}

interface ExpenseFormProps {
  start: ExpenseDraft;
  around: ReturnType<typeof useSurroundings>;
  write: ReturnType<typeof useCreateExpense<ExpenseDraft>>;
  onClose: () => void;
  onDone: () => void;
}

function ExpenseForm({ start, around, write, onClose, onDone }: ExpenseFormProps) {
  const { methods = [], shiftId, error, readAgain } = around;
  const { data: categories = [] } = useExpenseCategories();
  const approves = useTerminalAuth(({ user }) => isLocalBackend() || userHasPermission(user, 'expenses.approve'));
  const form = useForm({ start, errors: (draft) => expenseErrors(draft, around), write, onSaved: onDone });
  const { draft, set } = form;
  const method = methodOf(draft, methods);
  const isCash = isDrawerMoney(method);

  return (
    <RecordForm
      form={form}
      title="New expense"
      place={approves ? 'Approved as soon as you save it.' : 'Sent to a supervisor for approval.'}
      saveLabel="Save expense"
      onClose={onClose}
    >
      <Pair short>
        <FormMoney req form={form} name="amount" label="Amount" shape={decimalDigits} />
        <FormMoney opt form={form} name="tax" label="Tax" shape={decimalDigits} />
      </Pair>
      <SumRow big label="Total" value={fmt.money(totalOf(draft))} />
      <FormText
        req
        form={form}
        name="description"
        label="What for?"
        placeholder="e.g. Bottled water for the store"
        autoCapitalize="sentences"
      />
      {categories.length > 0 && (
        <Field opt label="Category">
          <ChoiceGroup
            look="chips"
            options={categories.map(({ id, name }) => ({ value: id, label: name }))}
            value={draft.categoryId}
            onChange={(id) => set((now) => ({ categoryId: now.categoryId === id ? null : id }))}
          />
        </Field>
      )}
      {error && <ErrorState error={error} onRetry={readAgain} />}
      {methods.length > 0 && (
        <Field label="Paid by">
          <ChoiceGroup
            look="chips"
            options={methods.map(({ id, name }) => ({ value: id, label: name }))}
            value={method?.id ?? null}
            onChange={(methodId) => set({ methodId })}
          />
        </Field>
      )}
      <Field label="Date">
        <ChoiceGroup options={EXPENSE_DAYS} value={draft.daysAgo} onChange={(daysAgo) => set({ daysAgo })} />
      </Field>
      {shiftId && (
        <SwitchRow
          label="Deduct from cash drawer"
          hint={
            isCash ? 'Keeps your drawer count right at end of shift.' : 'Only cash payments come out of the drawer.'
          }
          disabled={!isCash}
          value={isCash && draft.fromDrawer}
          onChange={(fromDrawer) => set({ fromDrawer })}
        />
      )}
      {shiftId === null && <Note tone="muted" text="No open shift — this expense won't affect a cash drawer." />}
      <FormText opt form={form} name="vendor" label="Vendor" placeholder="Who was paid" autoCapitalize="words" />
      <FormText
        opt
        form={form}
        name="reference"
        label="Reference no."
        placeholder="OR / receipt number"
        autoCapitalize="characters"
        autoCorrect={false}
      />
      <FormText
        opt
        multiline
        form={form}
        name="notes"
        label="Notes"
        placeholder="Anything the approver should know"
        style={{ minHeight: 64 }}
      />
    </RecordForm>
  );
}
