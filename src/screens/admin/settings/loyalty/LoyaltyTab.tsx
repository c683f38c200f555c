import { loyaltyProblem, type LoyaltyForm } from '@/client/settings/loyaltySettings';
import { useLoyaltyConfig, useSaveLoyalty } from '@/client/settings/useLoyaltyConfig';
import { Note } from '@/kit/display/Note';
import { PageSkeleton } from '@/kit/display/PageSkeleton';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { ErrorState } from '@/kit/ErrorState';
import { Pair } from '@/kit/fields/Pair';
import { FormNumber } from '@/kit/form/FormNumber';
import { useForm } from '@/kit/form/useForm';
import { Section } from '@/kit/settings/Section';
import { SettingsPage } from '@/kit/settings/SettingsPage';
import { decimalDigits } from '@/rules/decimalDigits';
import { digits } from '@/rules/digits';
import { currencySymbol } from '@/rules/displayPrefs';

const WHOLE = { mono: true, keyboardType: 'number-pad', shape: digits } as const;

export function LoyaltyTab() {
  const { data, error, isLoading, refetch } = useLoyaltyConfig();
  if (data) return <LoyaltyPage saved={data} />;
  if (isLoading) return <PageSkeleton />;
  return <ErrorState error={error} message="Could not load loyalty settings." onRetry={() => void refetch()} />;
}

function LoyaltyPage({ saved }: { saved: LoyaltyForm }) {
  const form = useForm({
    keptAs: 'loyalty',
    start: saved,
    errors: (typed) => {
      const wrong = loyaltyProblem(typed);
      return wrong ? { [wrong.field]: wrong.text } : {};
    },
    write: useSaveLoyalty(),
  });
  const { draft, set } = form;
  const one = `${currencySymbol()}1`;
  return (
    <SettingsPage form={form}>
      <Section title="Loyalty program">
        <SwitchRow
          label="Loyalty program"
          hint="Customers earn points on every purchase and redeem them at checkout."
          value={draft.enabled}
          onChange={(enabled) => set({ enabled })}
        />
        {!draft.enabled && <Note text="Program is off — customers won’t earn or redeem points." />}
      </Section>
      <Section title="Earning rules" sub="How customers collect points" dim={!draft.enabled}>
        <Pair>
          <FormNumber mono form={form} name="earnRate" label={`Points per ${one} spent`} shape={decimalDigits} />
          <FormNumber
            {...WHOLE}
            form={form}
            name="pointsPerPeso"
            label={`Points equal to ${one}`}
            hint={`${draft.pointsPerPeso || '0'} points = ${one} off`}
          />
        </Pair>
        <SwitchRow label="Earn from POS sales" value={draft.fromPos} onChange={(fromPos) => set({ fromPos })} />
        <SwitchRow
          label="Earn from orders at delivery"
          value={draft.fromOrders}
          onChange={(fromOrders) => set({ fromOrders })}
        />
      </Section>
      <Section title="Redemption" sub="Limits on when points can be spent" dim={!draft.enabled}>
        <Pair>
          <FormNumber {...WHOLE} form={form} name="minRedeem" label="Minimum points to redeem" />
          <FormNumber {...WHOLE} form={form} name="maxRedeem" label="Max points per sale" hint="0 = no limit" />
        </Pair>
        <FormNumber
          {...WHOLE}
          form={form}
          name="expiryMonths"
          label="Points expire after (months)"
          hint="0 = never expire"
        />
      </Section>
      {/* The fields show their errors themselves, but can't be read now. */}
      {!draft.enabled && form.issues.map(({ text }) => <Note key={text} tone="danger" text={text} />)}
    </SettingsPage>
  );
}
