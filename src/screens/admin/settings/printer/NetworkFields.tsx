import type { PrinterProfile } from '@/client/settings/printerProfile';
import { Input } from '@/kit/fields/Input';
import { Field } from '@/kit/fields/Field';
import { Pair } from '@/kit/fields/Pair';
import { digits } from '@/rules/digits';

interface NetworkFieldsProps {
  profile: PrinterProfile;
  errors: { host?: string; port?: string };
  onChange: (change: Partial<PrinterProfile>) => void;
}

export function NetworkFields({ profile, errors, onChange }: NetworkFieldsProps) {
  return (
    <Pair>
      <Field label="Printer IP address" error={errors.host}>
        <Input
          mono
          bad={errors.host !== undefined}
          placeholder="192.168.1.50"
          autoCapitalize="none"
          autoCorrect={false}
          keyboardType="numbers-and-punctuation"
          value={profile.host}
          shape={(typed) => typed.trim()}
          onChangeText={(host) => onChange({ host })}
        />
      </Field>
      <Field label="Port" hint="9100 is the RAW port on most thermal printers" error={errors.port}>
        <Input
          mono
          bad={errors.port !== undefined}
          keyboardType="number-pad"
          maxLength={5}
          value={profile.port === 0 ? '' : String(profile.port)}
          shape={digits}
          onChangeText={(port) => onChange({ port: Number(port) })}
        />
      </Field>
    </Pair>
  );
}
