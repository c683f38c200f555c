import { View } from 'react-native';

import { useBranchOptions } from '@/client/admin/useReferenceData';
import { apiErrorMessage } from '@/client/http/errors';
import { Chip } from '@/kit/controls/Chip';
import { SwitchRow } from '@/kit/display/SwitchRow';
import { Field } from '@/kit/fields/Field';
import { Hint } from '@/kit/fields/Hint';

interface BranchesFieldProps {
  value: readonly string[];
  req?: boolean;
  error?: string;
  onChange: (branchIds: string[]) => void;
}

/** The branches where somebody works. If at least one is required, all of them can be chosen at once. */
export function BranchesField({ value, req = false, error, onChange }: BranchesFieldProps) {
  const { data: branches = [], error: failure } = useBranchOptions();
  const unread = branches.length === 0 && failure ? apiErrorMessage(failure) : undefined;
  const hasAll = branches.length > 0 && branches.every(({ id }) => value.includes(id));
  const toggle = (id: string) => onChange(value.includes(id) ? value.filter((other) => other !== id) : [...value, id]);
  return (
    <Field label="Branch assignment" req={req} error={unread ?? error}>
      {req && (
        <SwitchRow
          label="Assign to all branches"
          value={hasAll}
          disabled={branches.length === 0}
          onChange={(on) => onChange(on ? branches.map(({ id }) => id) : [])}
        />
      )}
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
        {branches.map(({ id, name }) => (
          <Chip
            key={id}
            role="checkbox"
            label={name}
            height={44}
            style={{ maxWidth: '100%' }}
            selected={value.includes(id)}
            onPress={() => toggle(id)}
          />
        ))}
      </View>
      {branches.length === 0 && !failure && <Hint>No branches available.</Hint>}
    </Field>
  );
}
