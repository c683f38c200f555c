import { useCreateRole } from '@/client/admin/useRoles';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';

export const NEW_ROLE = { name: '' };

interface NewRoleFormProps {
  start: typeof NEW_ROLE;
  place: string;
  onCreated: (id: string) => void;
  onClose: () => void;
}

export function NewRoleForm({ start, place, onCreated, onClose }: NewRoleFormProps) {
  const form = useForm({
    start,
    errors: ({ name }) => ({ name: name.trim() === '' ? '' : undefined }),
    write: useCreateRole(),
    onSaved: (id) => {
      onClose();
      onCreated(id);
    },
  });
  return (
    <RecordForm form={form} title="New role" place={place} saveLabel="Create and set permissions" onClose={onClose}>
      <FormText
        req
        autoFocus
        form={form}
        name="name"
        label="Role name"
        placeholder="e.g. Sales Manager"
        maxLength={80}
      />
    </RecordForm>
  );
}
