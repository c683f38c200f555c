import { usePriceLevels } from '@/client/products/usePriceLevels';
import { moduleEnabled, userHasPermission } from '@/client/session/access';
import { useTerminalAuth } from '@/client/session/useTerminalAuth';
import {
  CURRENCIES,
  preferencesBody,
  TIMEZONES,
  type PreferencesForm,
  type TenantPrefsForm,
} from '@/client/settings/tenantSettings';
import { useSaveTenant } from '@/client/settings/useTenant';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Choice } from '@/kit/fields/Choice';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { FormNumber } from '@/kit/form/FormNumber';
import { useForm } from '@/kit/form/useForm';
import { opts } from '@/kit/settings/options';
import { Section } from '@/kit/settings/Section';
import { SettingsPage } from '@/kit/settings/SettingsPage';
import { TenantLoader } from '@/kit/settings/TenantLoader';
import { digits } from '@/rules/digits';
import { DATE_FORMATS } from '@/rules/displayPrefs';

import { preferencesErrors } from './preferencesErrors';

const DAYS = { keyboardType: 'number-pad', shape: digits } as const;

export function PreferencesTab() {
  return <TenantLoader>{({ prefs }) => <PreferencesPage prefs={prefs} />}</TenantLoader>;
}

function PreferencesPage({ prefs }: { prefs: TenantPrefsForm }) {
  const hasLevels = useTerminalAuth(
    ({ user }) => moduleEnabled(user, 'price_levels') && userHasPermission(user, 'pricing.read'),
  );
  const form = useForm({
    keptAs: 'prefs',
    start: preferencesOf(prefs),
    errors: preferencesErrors,
    write: useSaveTenant(preferencesBody, 'Preferences saved'),
  });
  const { draft, set } = form;
  return (
    <SettingsPage form={form}>
      <Section title="Regional settings" sub="Timezone, currency and how dates are displayed">
        <Field label="Timezone">
          <Choice
            value={draft.timezone}
            options={opts([
              ...new Set([...(TIMEZONES.includes(prefs.timezone) ? [] : [prefs.timezone]), ...TIMEZONES]),
            ])}
            onPick={(timezone) => set({ timezone })}
          />
        </Field>
        <Pair>
          <Field label="Currency">
            <Choice value={draft.currency} options={opts(CURRENCIES)} onPick={(currency) => set({ currency })} />
          </Field>
          <Field label="Date format">
            <Choice
              value={draft.dateFormat}
              options={opts(DATE_FORMATS)}
              onPick={(dateFormat) => set({ dateFormat })}
            />
          </Field>
        </Pair>
      </Section>
      <Section title="Inventory alert thresholds" sub="When alerts appear on the dashboard">
        <Pair>
          <FormNumber
            {...DAYS}
            form={form}
            name="lowStockDays"
            label="Low stock alert"
            hint="Days of supply left · 1–90"
          />
          <FormNumber {...DAYS} form={form} name="expiryDays" label="Expiry alert" hint="Days before expiry · 1–180" />
        </Pair>
      </Section>
      <Section title="Stock control">
        <SwitchRow
          label="Allow selling below available stock"
          hint="Permits negative stock on POS sales and sales orders."
          value={draft.allowLowStock}
          onChange={(allowLowStock) => set({ allowLowStock })}
        />
      </Section>
      {hasLevels && <PricingDefaults draft={draft} set={set} />}
    </SettingsPage>
  );
}

interface PricingDefaultsProps {
  draft: PreferencesForm;
  set: (change: Partial<PreferencesForm>) => void;
}

function PricingDefaults({ draft, set }: PricingDefaultsProps) {
  const { data: levels } = usePriceLevels();
  // Without them, a chosen level would look like none.
  if (!levels) return null;
  const options = levels.map(({ id, name }) => ({ id, label: name }));
  // A selected record that no longer exists counts as none.
  const shown = (id: string) => (options.some((option) => option.id === id) ? id : '');
  return (
    <Section
      title="Pricing defaults"
      sub="Price level each selling screen opens on. A customer's own level always wins."
    >
      <Pair>
        <Field label="POS terminal">
          <Choice
            value={shown(draft.posPriceLevelId)}
            options={options}
            none="Base selling price"
            onPick={(posPriceLevelId) => set({ posPriceLevelId })}
          />
        </Field>
        <Field label="Sales orders">
          <Choice
            value={shown(draft.orderPriceLevelId)}
            options={options}
            none="Default level"
            onPick={(orderPriceLevelId) => set({ orderPriceLevelId })}
          />
        </Field>
      </Pair>
    </Section>
  );
}

/** Leaves out what other pages save. */
function preferencesOf(prefs: TenantPrefsForm): PreferencesForm {
  const { timezone, currency, dateFormat, lowStockDays, expiryDays } = prefs;
  const { allowLowStock, posPriceLevelId, orderPriceLevelId } = prefs;
  return {
    timezone,
    currency,
    dateFormat,
    lowStockDays,
    expiryDays,
    allowLowStock,
    posPriceLevelId,
    orderPriceLevelId,
  };
}
