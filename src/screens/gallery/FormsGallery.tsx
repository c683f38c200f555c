import { useState } from 'react';

import { Card } from '@/kit/Card';
import { InitialsBadge } from '@/kit/display/InitialsBadge';
import { Pill } from '@/kit/display/Pill';
import { Input } from '@/kit/fields/Input';
import { StepCard } from '@/kit/fields/StepCard';
import { FormBar } from '@/kit/form/FormBar';
import { FormPage } from '@/kit/form/FormPage';
import { SavedBanner } from '@/kit/form/SavedBanner';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { Text } from '@/kit/Text';
import { notify } from '@/platform/notices';

/** A form page as the screens build it. In a wide window its preview stands beside it. */
export function FormsGallery() {
  const [name, setName] = useState('');
  const [phone, setPhone] = useState('');
  const [tried, setTried] = useState(false);
  const [saved, setSaved] = useState('');
  const problem = tried && name.trim() === '' ? 'Enter the supplier name' : null;
  const save = () => {
    setTried(true);
    if (name.trim() !== '') notify('success', `Supplier saved: ${name}`);
  };
  const saveAndGoOn = () => {
    setTried(name.trim() === '');
    setSaved(name.trim());
    setName('');
  };

  const bar = (
    <FormBar
      issues={[
        ...(problem === null ? [] : [{ text: `${problem}.`, danger: true }]),
        ...(phone === '' ? [{ text: 'Without a phone number nobody can call about a late delivery' }] : []),
      ]}
      summary={
        <Text size={12.5} color="color-text-muted">
          Suppliers can be picked right after saving.
        </Text>
      }
      onCancel={() => notify('info', 'Back to the list')}
      actions={[
        { label: 'Save & add another', secondary: true, onPress: saveAndGoOn },
        { label: 'Create Supplier', onPress: save },
      ]}
    />
  );
  const preview = (
    <Card style={{ alignItems: 'flex-start', gap: 8, padding: 14 }}>
      <InitialsBadge name={name} size={44} radius={12} />
      <Text weight="bold">{name.trim() || 'Supplier name'}</Text>
      <Pill tone="success" label="Active" />
    </Card>
  );
  return (
    <FormPage bar={bar} aside={preview}>
      <SavedBanner name={saved} />
      <StepCard n={1} title="Business details" sub="Shown on purchase orders and purchase reports">
        <Field req label="Supplier name" error={problem}>
          <Input bad={problem !== null} value={name} onChangeText={setName} />
        </Field>
        <Pair>
          <Field opt label="Phone">
            <Input keyboardType="phone-pad" value={phone} onChangeText={setPhone} />
          </Field>
          <Field opt label="TIN">
            <Input mono />
          </Field>
        </Pair>
      </StepCard>
      {['Contact', 'Address', 'Terms', 'Notes'].map((title, index) => (
        <StepCard key={title} n={index + 2} title={title}>
          <Field opt label={title}>
            <Input />
          </Field>
        </StepCard>
      ))}
    </FormPage>
  );
}
