import { useRoleList } from '@/client/admin/useRoles';
import { apiErrorMessage } from '@/client/http/errors';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { Field } from '@/kit/fields/Field';

interface RoleFieldProps {
  value: string;
  /** The role isn't required. */
  optional?: boolean;
  onChange: (roleId: string) => void;
}

/** What somebody may do in the shop. */
export function RoleField({ value, optional = false, onChange }: RoleFieldProps) {
  const { data: roles, error } = useRoleList();
  const known = roles?.map(({ id, name }) => ({ value: id, label: name })) ?? [];
  const options = optional ? [{ value: '', label: 'No role' }, ...known] : known;
  return (
    <Field label="Role" req={!optional} error={!roles && error ? apiErrorMessage(error) : null}>
      <ChoiceGroup look="chips" options={options} value={value} onChange={onChange} />
    </Field>
  );
}
