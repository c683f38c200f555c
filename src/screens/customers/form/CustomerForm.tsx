import Building from 'lucide-react-native/icons/building-2';
import User from 'lucide-react-native/icons/user';

import type { CustomerDraft } from '@/client/customers/customerDraft';
import { useSaveCustomer } from '@/client/customers/useCustomers';
import { usePriceLevels } from '@/client/products/usePriceLevels';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { Section } from '@/kit/detail/Section';
import { Choice } from '@/kit/fields/Choice';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { MONO } from '@/kit/Figure';
import { FormMoney } from '@/kit/form/FormMoney';
import { FormEmail } from '@/kit/form/FormEmail';
import { FormText } from '@/kit/form/FormText';
import { useForm, type Form } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { notify } from '@/platform/notices';
import { digits } from '@/rules/digits';
import { currencySymbol } from '@/rules/displayPrefs';

import { AddressFields } from './AddressFields';
import { customerErrors, whatToCheck } from './customerErrors';

const TYPES = [
  { value: 'individual', label: 'Individual', icon: User },
  { value: 'company', label: 'Company', icon: Building },
] as const;

interface CustomerFormProps {
  start: CustomerDraft;
  onSaved: (id: string) => void;
  onClose: () => void;
}

export function CustomerForm({ start, onSaved, onClose }: CustomerFormProps) {
  const isNew = start.id === undefined;
  const form = useForm({
    start,
    errors: customerErrors,
    // The message above the buttons names all places at once.
    problem: () => null,
    write: useSaveCustomer(),
    failure: 'Could not save',
    onSaved: (id: string) => {
      notify('success', isNew ? 'Customer added' : 'Customer updated');
      onSaved(id);
    },
  });
  const { addresses } = form.draft;
  const toCheck = form.tried || form.refused ? whatToCheck((field) => form.errorOf(field) !== undefined) : null;

  return (
    <RecordForm
      form={form}
      title={isNew ? 'New Customer' : 'Edit Customer'}
      place="Fields marked * are required"
      saveLabel={isNew ? 'Create Customer' : 'Save Changes'}
      issues={toCheck === null ? form.issues : [{ text: toCheck, danger: true }, ...form.issues]}
      onClose={onClose}
    >
      <Section title="Basic info">
        <Identity form={form} />
      </Section>
      <Section title="Financial">
        <Terms form={form} />
      </Section>
      <Section title="Addresses">
        <AddressFields tried={form.tried} addresses={addresses} onChange={(next) => form.set({ addresses: next })} />
      </Section>
    </RecordForm>
  );
}

interface PartProps {
  form: Form<CustomerDraft, string>;
}

function Identity({ form }: PartProps) {
  return (
    <>
      <ChoiceGroup
        label="Customer type"
        options={TYPES}
        value={form.draft.type}
        onChange={(type) => form.set({ type })}
      />
      {form.draft.type === 'company' ? (
        <FormText
          req
          form={form}
          name="companyName"
          label="Company name"
          placeholder="e.g. Mabuhay Pharmacy Inc."
          maxLength={255}
        />
      ) : (
        <Pair>
          <FormText
            req
            form={form}
            name="firstName"
            label="First name"
            placeholder="Maria"
            autoCapitalize="words"
            maxLength={100}
          />
          <FormText
            req
            form={form}
            name="lastName"
            label="Last name"
            placeholder="Santos"
            autoCapitalize="words"
            maxLength={100}
          />
        </Pair>
      )}
      <FormEmail atOnce form={form} name="email" label="Email" placeholder="name@shop.example" maxLength={150} />
      <Pair>
        <FormText
          form={form}
          name="phone"
          label="Phone"
          placeholder="+63 2 8123 4567"
          keyboardType="phone-pad"
          maxLength={30}
        />
        <FormText
          form={form}
          name="mobile"
          label="Mobile"
          placeholder="+63 917 123 4567"
          keyboardType="phone-pad"
          maxLength={30}
        />
      </Pair>
      <Pair>
        <FormText
          form={form}
          name="tin"
          label="TIN"
          placeholder="000-000-000-000"
          keyboardType="number-pad"
          shape={asTin}
          style={{ fontFamily: MONO }}
        />
        <FormText
          form={form}
          name="fdaLicenseNo"
          label="LTO License No."
          placeholder="FDA License to Operate no."
          maxLength={60}
        />
      </Pair>
    </>
  );
}

function Terms({ form }: PartProps) {
  const { ownLevel, preferredPriceLevelId } = form.draft;
  const { data: levels = [], isLoading, error } = usePriceLevels();
  const options = levels.map(({ id, name }) => ({ id, label: name }));
  if (ownLevel && !levels.some(({ id }) => id === ownLevel.id)) options.push(ownLevel);
  return (
    <>
      <FormMoney
        atOnce
        form={form}
        name="creditLimit"
        label="Credit limit"
        hint={`0 means no limit. Left blank, new customers start with a ${currencySymbol()}1,000 line`}
      />
      <Field label="Preferred price level" hint="Orders for this customer price at this level automatically">
        <Choice
          value={preferredPriceLevelId}
          none="No preference (use default)"
          options={options}
          loading={isLoading}
          error={error}
          onPick={(id) => form.set({ preferredPriceLevelId: id })}
        />
      </Field>
      <FormText
        multiline
        form={form}
        name="notes"
        label="Notes"
        placeholder="Internal notes about this customer…"
        style={{ height: 68 }}
      />
    </>
  );
}

/** Groups of three digits, as the tax office writes them. */
function asTin(typed: string): string {
  return digits(typed)
    .slice(0, 12)
    .replace(/\d{3}(?=\d)/g, '$&-');
}
