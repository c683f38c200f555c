import { useRoleList } from '@/client/admin/useRoles';
import { apiErrorMessage } from '@/client/http/errors';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { Field } from '@/kit/fields/Field';

interface RoleFieldProps {
  value: string;
  onChange: (roleId: string) => void;
}

/** What somebody may do in the shop. */
export function RoleField({ value, onChange }: RoleFieldProps) {
  const { data: roles, error } = useRoleList();
  const options = roles?.map(({ id, name }) => ({ value: id, label: name })) ?? [];
  return (
    <Field label="Role" req error={!roles && error ? apiErrorMessage(error) : null}>
      <ChoiceGroup look="chips" options={options} value={value} onChange={onChange} />
    </Field>
  );
}
