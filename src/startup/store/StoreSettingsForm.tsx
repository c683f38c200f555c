import { View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { useWrite } from '@/client/cache/useWrite';
import { apiErrorMessage } from '@/client/http/errors';
import type { StoreSettings } from '@/devicedb/storeSettings';
import { Card } from '@/kit/Card';
import { Button } from '@/kit/controls/Button';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { BottomBar } from '@/kit/form/BottomBar';
import { FormPage } from '@/kit/form/FormPage';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { VatSwitches } from '@/kit/settings/VatSwitches';
import { Text } from '@/kit/Text';
import { SPACE } from '@/kit/theme/spacing';
import { useThemeColor } from '@/kit/theme/tokens';
import { FailureLine } from '@/startup/FailureLine';

import { readStoreForm, startStoreForm, type StoreForm } from './storeForm';

const WIDTH = 560;

const TEXTS = [
  { field: 'businessName', label: 'Business name', placeholder: 'e.g. Aling Nena’s Store' },
  { field: 'ownerName', label: 'Owner name', placeholder: 'Optional' },
  { field: 'address', label: 'Address', placeholder: 'Store address (prints on receipt)' },
  { field: 'contactNumber', label: 'Contact number', placeholder: '0917 xxx xxxx', keyboardType: 'phone-pad' },
] as const;

interface StoreSettingsFormProps {
  initial: StoreSettings | null;
  /** Stands in the form until the store has an owner's name of its own. */
  defaultOwner: string;
  submitLabel: string;
  onSubmit: (settings: StoreSettings, addsSampleData: boolean) => Promise<void>;
}

export function StoreSettingsForm({ initial, defaultOwner, submitLabel, onSubmit }: StoreSettingsFormProps) {
  const canvas = useThemeColor('color-canvas');
  const write = useWrite(
    ({ addsSampleData, ...store }: StoreForm & { addsSampleData: boolean }) =>
      onSubmit(readStoreForm(store, initial), addsSampleData),
    [],
    null,
  );
  const form = useForm({
    keptAs: 'store',
    start: { ...startStoreForm(initial, defaultOwner), addsSampleData: false },
    errors: ({ businessName }) => ({ businessName: businessName.trim() === '' ? '' : undefined }),
    write,
  });
  const { draft, set } = form;
  const bar = (
    <BottomBar maxWidth={WIDTH}>
      <FailureLine text={write.error && apiErrorMessage(write.error)} />
      <Button label={submitLabel} loading={form.busy} disabled={form.blocked} onPress={form.save} />
    </BottomBar>
  );

  return (
    <SafeAreaView style={{ flex: 1, backgroundColor: canvas }}>
      <FormPage bar={bar} maxWidth={WIDTH} onEnd={form.save}>
        <View style={{ marginTop: SPACE.md }}>
          <Text size={28} weight="extrabold" accessibilityRole="header">
            Welcome
          </Text>
          <Text size={15} color="color-text-muted">
            Set up your store to get started.
          </Text>
        </View>
        {TEXTS.map(({ field, label, ...rest }) => (
          <FormText
            large
            key={field}
            form={form}
            name={field}
            label={label}
            req={field === 'businessName'}
            autoCapitalize="words"
            maxLength={255}
            {...rest}
          />
        ))}
        <ReceiptSwitches {...draft} change={set} />
        <SwitchCard
          label="Add sample data"
          hint="Products, customers, sales and expenses so the dashboard has numbers to explore. Skip for a real store."
          value={draft.addsSampleData}
          onChange={(addsSampleData) => set({ addsSampleData })}
        />
      </FormPage>
    </SafeAreaView>
  );
}

function ReceiptSwitches({
  vatEnabled,
  vatRegistered,
  showReceiptHeader,
  change,
}: StoreForm & { change: (part: Partial<StoreForm>) => void }) {
  return (
    <>
      <VatSwitches vatEnabled={vatEnabled} vatRegistered={vatRegistered} onChange={change} Row={SwitchCard} />
      <SwitchCard
        label="Show receipt header"
        hint={
          showReceiptHeader
            ? 'Store name, address & contact print at the top.'
            : 'Receipts start straight at the transaction — no store block.'
        }
        value={showReceiptHeader}
        onChange={(on) => change({ showReceiptHeader: on })}
      />
    </>
  );
}

function SwitchCard(props: Parameters<typeof SwitchRow>[0]) {
  return (
    <Card style={{ paddingVertical: SPACE.sm, paddingHorizontal: SPACE.md }}>
      <SwitchRow {...props} />
    </Card>
  );
}
