import MapPin from 'lucide-react-native/icons/map-pin';
import Plus from 'lucide-react-native/icons/plus';
import Trash from 'lucide-react-native/icons/trash-2';
import { useState } from 'react';
import { View } from 'react-native';

import { NEW_ADDRESS, type AddressDraft } from '@/client/customers/customerDraft';
import { ActionButton } from '@/kit/controls/ActionButton';
import { Button } from '@/kit/controls/Button';
import { CheckRow } from '@/kit/controls/CheckRow';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { Field } from '@/kit/fields/Field';
import { Input, type InputProps } from '@/kit/fields/Input';
import { Pair } from '@/kit/fields/Pair';
import { Text } from '@/kit/Text';
import { useThemeColors } from '@/kit/theme/tokens';
import { digits } from '@/rules/digits';

import { withAddress } from './addresses';
import { isBlank } from './customerErrors';

const TYPES = [
  { value: 'billing', label: 'Billing' },
  { value: 'shipping', label: 'Shipping' },
  { value: 'other', label: 'Other' },
] as const;

interface AddressFieldsProps {
  addresses: readonly AddressDraft[];
  onChange: (addresses: readonly AddressDraft[]) => void;
  /** Somebody has tried to save: what is missing shows from now on. */
  tried: boolean;
}

/** Any number of addresses, of which at most one is the default. */
export function AddressFields({ addresses, onChange, tried }: AddressFieldsProps) {
  const [removed, setRemoved] = useState(0);
  if (addresses.length === 0) return <NoAddresses onAdd={() => onChange([{ ...NEW_ADDRESS, isDefault: true }])} />;
  return (
    <>
      {addresses.map((address, index) => (
        <AddressCard
          // Others once one is removed: the second of two taps mustn't remove the next one.
          key={`${removed} ${index}`}
          place={index + 1}
          address={address}
          tried={tried}
          onChange={(change) => onChange(withAddress(addresses, index, change))}
          onRemove={() => {
            setRemoved(removed + 1);
            onChange(addresses.filter((_, other) => other !== index));
          }}
        />
      ))}
      <Button
        size="sm"
        variant="secondary"
        icon={Plus}
        label="Add Address"
        style={{ alignSelf: 'flex-start' }}
        onPress={() => onChange([...addresses, NEW_ADDRESS])}
      />
    </>
  );
}

function NoAddresses({ onAdd }: { onAdd: () => void }) {
  const colors = useThemeColors();
  return (
    <View
      style={{
        alignItems: 'center',
        gap: 8,
        padding: 16,
        borderRadius: 10,
        borderWidth: 1,
        borderStyle: 'dashed',
        borderColor: colors['color-border-strong'],
      }}
    >
      <MapPin size={20} color={colors['color-text-subtle']} />
      <Text size={13} color="color-text-muted">
        No addresses yet.
      </Text>
      <Button size="sm" variant="outline" label="Add first address" onPress={onAdd} />
    </View>
  );
}

interface AddressCardProps {
  /** From 1. */
  place: number;
  address: AddressDraft;
  tried: boolean;
  onChange: (change: Partial<AddressDraft>) => void;
  onRemove: () => void;
}

function AddressCard({ place, address, tried, onChange, onRemove }: AddressCardProps) {
  const colors = useThemeColors();
  const isMissing = tried && isBlank(address.line1);
  const input = (name: 'line1' | 'line2' | 'city' | 'state' | 'postalCode' | 'country', props: InputProps) => (
    <Input {...props} value={address[name]} onChangeText={(text) => onChange({ [name]: text })} />
  );
  return (
    <View style={{ gap: 12, padding: 12, borderRadius: 10, backgroundColor: colors['color-surface-raised'] }}>
      <View style={{ flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' }}>
        <Text
          size={11}
          weight="bold"
          color="color-text-muted"
          accessibilityRole="header"
          style={{ letterSpacing: 0.6 }}
        >
          {`ADDRESS ${place}`}
        </Text>
        <ActionButton iconOnly variant="danger" icon={Trash} label="Remove address" onPress={onRemove} />
      </View>
      <ChoiceGroup label="Address type" options={TYPES} value={address.type} onChange={(type) => onChange({ type })} />
      <CheckRow
        label="Default address"
        checked={address.isDefault}
        onPress={() => onChange({ isDefault: !address.isDefault })}
      >
        <Text size={13}>Default address</Text>
      </CheckRow>
      <Field req label="Address line 1" error={isMissing ? 'Address line 1 is required' : undefined}>
        {input('line1', { placeholder: '123 Rizal Street', maxLength: 255, bad: isMissing })}
      </Field>
      <Field label="Address line 2">
        {input('line2', { placeholder: 'Suite, floor, unit, barangay…', maxLength: 255 })}
      </Field>
      <Pair short>
        <Field label="City">{input('city', { placeholder: 'City', maxLength: 100 })}</Field>
        <Field label="State / Province">{input('state', { placeholder: 'Province' })}</Field>
      </Pair>
      <Pair short>
        <Field label="Postal code">
          {input('postalCode', { placeholder: '0000', keyboardType: 'number-pad', mono: true, shape: asPostalCode })}
        </Field>
        <Field label="Country">{input('country', { placeholder: 'Philippines' })}</Field>
      </Pair>
    </View>
  );
}

function asPostalCode(typed: string): string {
  return digits(typed).slice(0, 6);
}
