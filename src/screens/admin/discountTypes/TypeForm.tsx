import { DISCOUNT_MODULES, type DiscountDraft } from '@/client/admin/discountTypes';
import { useSaveDiscountType } from '@/client/admin/useReferenceData';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Field } from '@/kit/fields/Field';
import { Label } from '@/kit/fields/Label';
import { Pair } from '@/kit/fields/Pair';
import { FormNumber } from '@/kit/form/FormNumber';
import { FormText } from '@/kit/form/FormText';
import { useForm, type Form } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { Text } from '@/kit/Text';
import { currencySymbol } from '@/rules/displayPrefs';

import { discountErrors } from './discountErrors';
import { KINDS, moduleLabel, SCOPES } from './discountWords';

const lowerCase = (text: string) => text.toLowerCase();

interface TypeFormProps {
  start: DiscountDraft;
  place: string;
  onClose: () => void;
}

export function TypeForm({ start, place, onClose }: TypeFormProps) {
  const form = useForm({ start, errors: discountErrors, write: useSaveDiscountType(), onSaved: onClose });
  const { id, code, type, value, philhealth, isActive } = form.draft;
  const isNew = id === undefined;
  return (
    <RecordForm form={form} title={isNew ? 'New discount type' : 'Edit discount type'} place={place} onClose={onClose}>
      <FormText req form={form} name="name" label="Name" placeholder="e.g. Senior Citizen" maxLength={100} />
      {isNew ? (
        <>
          <FormText
            req
            atOnce={code !== ''}
            form={form}
            name="code"
            label="Code"
            placeholder="senior_citizen"
            autoCapitalize="none"
            autoCorrect={false}
            maxLength={50}
            shape={lowerCase}
          />
          <ChoiceGroup label="Type" options={KINDS} value={type} onChange={(chosen) => form.set({ type: chosen })} />
        </>
      ) : (
        <Text size={12.5} color="color-text-muted">
          {`Code ${code} · ${type === 'percentage' ? 'percentage' : 'fixed amount'} (can't be changed)`}
        </Text>
      )}
      <FormNumber
        req
        atOnce={value !== ''}
        form={form}
        name="value"
        label={type === 'percentage' ? 'Value (%)' : `Value (${currencySymbol().trim()})`}
        placeholder="0"
      />
      <FormText form={form} name="description" label="Description" placeholder="Optional" maxLength={500} />
      {!philhealth && <Terms form={form} />}
      <SwitchRow label="Active" value={isActive} onChange={(on) => form.set({ isActive: on })} />
    </RecordForm>
  );
}

/** The fields that a shop can choose. */
function Terms({ form }: { form: Form<DiscountDraft, unknown> }) {
  const { type, appliesTo, requiresId, requiresApproval, requiresVatExemption, modules } = form.draft;
  return (
    <>
      <Field label="Applies to">
        <ChoiceGroup options={SCOPES} value={appliesTo} onChange={(chosen) => form.set({ appliesTo: chosen })} />
      </Field>
      <SwitchRow
        label="Requires ID"
        hint="Cashier must enter an ID number"
        value={requiresId}
        onChange={(on) => form.set({ requiresId: on })}
      />
      {requiresId && (
        <Pair short>
          <FormText form={form} name="idLabel" label="ID label" placeholder="Senior ID" maxLength={100} />
          <FormText form={form} name="idPlaceholder" label="ID placeholder" placeholder="Optional" maxLength={150} />
        </Pair>
      )}
      <SwitchRow
        label="Requires approval"
        value={requiresApproval}
        onChange={(on) => form.set({ requiresApproval: on })}
      />
      {/* Only a percentage can remove VAT. One that was stored otherwise can be mended here. */}
      {(type === 'percentage' || requiresVatExemption) && (
        <SwitchRow
          label="VAT exemption"
          hint={form.errorOf('requiresVatExemption', true)}
          value={requiresVatExemption}
          onChange={(on) => form.set({ requiresVatExemption: on })}
        />
      )}
      <Label text="Visible in (none selected = all modules)" />
      {DISCOUNT_MODULES.map((module) => (
        <SwitchRow
          key={module}
          label={moduleLabel(module)}
          value={modules.includes(module)}
          onChange={(on) =>
            form.set({ modules: on ? [...modules, module] : modules.filter((other) => other !== module) })
          }
        />
      ))}
    </>
  );
}
