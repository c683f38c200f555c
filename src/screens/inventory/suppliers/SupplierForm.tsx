import { NEW_SUPPLIER, type SupplierDraft } from '@/client/inventory/suppliers';
import { useSaveSupplier } from '@/client/inventory/useSupplierList';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { StepCard } from '@/kit/fields/StepCard';
import { MONO } from '@/kit/Figure';
import { FormEmail } from '@/kit/form/FormEmail';
import { FormText } from '@/kit/form/FormText';
import { SavedBanner } from '@/kit/form/SavedBanner';
import { useForm } from '@/kit/form/useForm';
import { RecordPage } from '@/kit/records/RecordPage';
import { notify } from '@/platform/notices';
import { receiptDocName } from '@/rules/activeMode';
import { useGoBack } from '@/shell/back/useGoBack';

import { SupplierPreview } from './SupplierPreview';
import { supplierErrors, supplierProblem } from './supplierRules';

export function SupplierForm({ start }: { start: SupplierDraft }) {
  const isNew = start.id === undefined;
  const goBack = useGoBack('/online/suppliers');
  const form = useForm({
    start,
    errors: supplierErrors,
    problem: supplierProblem,
    write: useSaveSupplier(),
    failure: 'Could not save',
    onSaved: () => {
      notify('success', isNew ? 'Supplier added' : 'Supplier updated');
      goBack();
    },
    next: () => NEW_SUPPLIER,
  });
  const { isActive } = form.draft;

  return (
    <RecordPage
      form={form}
      saveLabel={isNew ? 'Create Supplier' : 'Save Changes'}
      addsMore={isNew}
      aside={<SupplierPreview draft={form.draft} />}
      onCancel={goBack}
    >
      <SavedBanner name={form.lastAdded?.name} />
      <StepCard n={1} title="Business details" sub={`Shown on ${receiptDocName()}s and purchase reports`}>
        <FormText
          req
          form={form}
          name="name"
          label="Supplier name"
          placeholder="e.g. San Isidro Trading Corp."
          hint="Use the registered business name on their invoices"
          maxLength={200}
        />
        <Pair>
          <FormText
            opt
            form={form}
            name="tin"
            label="TIN"
            placeholder="000-000-000-000"
            hint="Needed for input VAT claims"
            keyboardType="number-pad"
            maxLength={50}
            style={{ fontFamily: MONO }}
          />
          <Field label="Status">
            <SwitchRow
              label="Active"
              state={isActive ? 'Active' : 'Inactive'}
              hint={isActive ? 'Appears in receiving and product pickers' : 'Hidden from new receipts; history is kept'}
              value={isActive}
              onChange={(on) => form.set({ isActive: on })}
            />
          </Field>
        </Pair>
      </StepCard>
      <StepCard n={2} title="Contact" sub="Who to call about deliveries and returns">
        <FormText opt form={form} name="contactPerson" label="Contact person" placeholder="Full name" maxLength={150} />
        <Pair>
          <FormText
            opt
            form={form}
            name="phone"
            label="Phone"
            placeholder="0917 123 4567"
            keyboardType="phone-pad"
            maxLength={50}
          />
          <FormEmail opt form={form} name="email" label="Email" placeholder="orders@supplier.example" maxLength={150} />
        </Pair>
      </StepCard>
      <StepCard n={3} title="Address & notes" sub="Optional — fill in now or later">
        <FormText
          multiline
          form={form}
          name="address"
          label="Address"
          placeholder="Street, barangay, city, province"
          style={{ height: 68 }}
        />
        <FormText
          multiline
          form={form}
          name="notes"
          label="Notes"
          placeholder="Delivery days, payment terms, account number…"
          style={{ height: 68 }}
        />
      </StepCard>
    </RecordPage>
  );
}
