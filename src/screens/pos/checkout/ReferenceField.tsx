import { Field } from '@/kit/fields/Field';
import { Input } from '@/kit/fields/Input';

interface ReferenceFieldProps {
  value: string;
  onChange: (text: string) => void;
}

/** The number that a bank, a wallet or a card terminal gave the payment. */
export function ReferenceField({ value, onChange }: ReferenceFieldProps) {
  return (
    <Field req label="Reference no.">
      <Input
        mono
        scans="never"
        placeholder="e.g. 7741 203 118"
        autoCapitalize="characters"
        autoCorrect={false}
        value={value}
        onChangeText={onChange}
        style={{ height: 48 }}
      />
    </Field>
  );
}
