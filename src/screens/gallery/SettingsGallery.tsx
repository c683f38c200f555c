import Settings from 'lucide-react-native/icons/settings';
import { useState } from 'react';

import { useWrite } from '@/client/cache/useWrite';
import { Note } from '@/kit/display/Note';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { DateField } from '@/kit/fields/DateField';
import { Choice } from '@/kit/fields/Choice';
import { Field } from '@/kit/fields/Field';
import { KvRows } from '@/kit/settings/KvRows';
import { opts } from '@/kit/settings/options';
import { PageMetaContext } from '@/kit/settings/PageMetaContext';
import { Pair } from '@/kit/fields/Pair';
import { Section } from '@/kit/settings/Section';
import { SettingsPage } from '@/kit/settings/SettingsPage';
import { TenantLoader } from '@/kit/settings/TenantLoader';
import { UpdateOffer } from '@/kit/settings/UpdatePrompt';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { digits } from '@/rules/digits';

const META = {
  label: 'Preferences',
  desc: 'Region, alerts and stock control of this shop.',
  icon: Settings,
  tone: 'info',
} as const;

const STORED = { name: 'Corner Store', days: '7', currency: 'PHP', since: '', alerts: true };

const APK = {
  versionCode: 42,
  version: '2.1.0',
  url: 'https://updates.example.com/app.apk',
  notes: 'Reports open faster, and receipts print on 80 mm paper.',
};
const UPDATES = [
  { apk: APK, busy: false, progress: null },
  { apk: { ...APK, notes: '' }, busy: true, progress: 0.42 },
  { apk: null, busy: false, progress: null },
];

/** A settings page as the screens build it. "Taken" is a name that the server refuses. */
export function SettingsGallery() {
  const [saved, setSaved] = useState(STORED);
  const write = useWrite(
    async (next: typeof STORED) => {
      await new Promise((resolve) => setTimeout(resolve, 300));
      if (next.name === 'Taken') throw new Error('Another shop has this name.');
      setSaved(next);
    },
    [],
    'Preferences saved',
  );
  const form = useForm({
    keptAs: 'gallery',
    start: saved,
    errors: ({ days }) => ({ days: days === '' ? 'Enter 1 to 90 days' : undefined }),
    write,
  });
  const { draft, set } = form;

  return (
    <PageMetaContext value={META}>
      <SettingsPage form={form}>
        <Section title="Business" sub="Printed on receipts and invoices.">
          <FormText req form={form} name="name" label="Business name" />
          <Pair>
            <FormText
              form={form}
              name="days"
              label="Low stock alert"
              hint="Days of sales that the shelf should last."
              keyboardType="number-pad"
              shape={digits}
            />
            <Field label="Currency">
              <Choice
                value={draft.currency}
                options={opts(['PHP', 'USD', 'SGD'])}
                onPick={(currency) => set({ currency })}
                none="The country's own"
              />
            </Field>
          </Pair>
          <Field opt label="Open since">
            <DateField value={draft.since} onChange={(since) => set({ since })} clearable />
          </Field>
          <SwitchRow label="Alerts" value={draft.alerts} onChange={(alerts) => set({ alerts })} />
        </Section>
        <Section dim title="Loyalty points" sub="Off for this shop.">
          <SwitchRow label="Earn at the register" value onChange={() => {}} />
        </Section>
        <Section title="About">
          <KvRows
            rows={[
              { k: 'Version', v: '1.0.0', mono: true },
              { k: 'Last backup', v: '' },
              { k: 'Address', v: '14 Mabini Street, Barangay San Roque, Quezon City, Metro Manila' },
            ]}
          />
        </Section>
        <Note text="Data lives only on this phone. Back it up every week." />
        <Note tone="danger" text="The last backup failed." />
        <Note tone="success" text="Backup written to the chosen folder." />
        {UPDATES.map((update) => (
          <UpdateOffer key={JSON.stringify(update)} {...update} apply={async () => {}} />
        ))}
        <Section title="TenantLoader" sub="Asks the API, or shows that it got no answer.">
          <TenantLoader>{({ name, country }) => <KvRows rows={[{ k: name, v: country }]} />}</TenantLoader>
        </Section>
      </SettingsPage>
    </PageMetaContext>
  );
}
