import { printoutBody, type PrintoutForm, type TenantPrefsForm } from '@/client/settings/tenantSettings';
import { useSaveTenant } from '@/client/settings/useTenant';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Field } from '@/kit/fields/Field';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { Section } from '@/kit/settings/Section';
import { SettingsPage } from '@/kit/settings/SettingsPage';
import { TenantLoader } from '@/kit/settings/TenantLoader';
import { isLocalBackend } from '@/rules/activeMode';

const FOOTER = { multiline: true, maxLength: 500, style: { height: 84 } } as const;

export function PrintoutTab() {
  return <TenantLoader>{({ prefs }) => <PrintoutPage prefs={prefs} />}</TenantLoader>;
}

function PrintoutPage({ prefs }: { prefs: TenantPrefsForm }) {
  const form = useForm({
    keptAs: 'printout',
    start: printoutOf(prefs),
    write: useSaveTenant(printoutBody, 'Printout settings saved'),
  });
  const { draft, set } = form;
  const local = isLocalBackend();
  return (
    <SettingsPage form={form}>
      <Section
        title="Printed documents"
        sub={
          local
            ? 'Header and footer for delivery receipts and payment acknowledgements'
            : 'Header and footer for Sales Orders, Invoices and Quotations'
        }
      >
        <SwitchRow
          label="Show business name header"
          hint="Turn off to print on letterhead. The document title is always kept."
          value={draft.docShowHeader}
          onChange={(docShowHeader) => set({ docShowHeader })}
        />
        {draft.docShowHeader && !local && (
          <Field label="Header name">
            <ChoiceGroup
              value={draft.headerSource}
              options={[
                { value: 'branch', label: 'Branch name' },
                { value: 'company', label: 'Company name' },
              ]}
              onChange={(headerSource) => set({ headerSource })}
            />
          </Field>
        )}
        {draft.docShowHeader && (
          <SwitchRow
            label={local ? 'Show business address and phone' : 'Show branch address and phone'}
            value={draft.showBranchContact}
            onChange={(showBranchContact) => set({ showBranchContact })}
          />
        )}
        <SwitchRow
          label="Print the “not an official receipt” notice"
          hint={
            local
              ? 'BIR disclaimer on printed documents. Turn off once BIR-registered.'
              : 'BIR disclaimer on Sales Orders and Invoices. Turn off once BIR-registered. Never printed on Quotations.'
          }
          value={draft.showBirNotice}
          onChange={(showBirNotice) => set({ showBirNotice })}
        />
        <FormText
          {...FOOTER}
          form={form}
          name="docFooter"
          label="Footer text"
          hint="Bottom of these documents only — POS receipts use their own footer. Leave blank for no footer."
          placeholder="e.g. Thank you for your business."
        />
      </Section>
      <Section title="POS receipts" sub="Thermal and full-page receipts printed at the register">
        <SwitchRow
          label="Show business name header"
          hint="Turn off while not BIR-registered, or to print on pre-printed paper."
          value={draft.receiptShowHeader}
          onChange={(receiptShowHeader) => set({ receiptShowHeader })}
        />
        <FormText
          {...FOOTER}
          form={form}
          name="receiptFooter"
          label="Receipt footer"
          hint="Printed at the bottom of every POS receipt. Leave blank for no footer."
          placeholder="e.g. Thank you! Come again."
        />
      </Section>
    </SettingsPage>
  );
}

/** Without what other pages save. */
function printoutOf(prefs: TenantPrefsForm): PrintoutForm {
  const { docShowHeader, headerSource, showBranchContact, showBirNotice, docFooter } = prefs;
  const { receiptShowHeader, receiptFooter } = prefs;
  return {
    docShowHeader,
    headerSource,
    showBranchContact,
    showBirNotice,
    docFooter,
    receiptShowHeader,
    receiptFooter,
  };
}
