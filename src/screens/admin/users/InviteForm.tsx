import type { Invitation } from '@/client/admin/invitations';
import { useInviteUser } from '@/client/admin/useUsers';
import { FormEmail } from '@/kit/form/FormEmail';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';

import { BranchesField } from './BranchesField';
import { RoleField } from './RoleField';
import { invitationErrors } from './userRules';

interface InviteFormProps {
  start: Invitation;
  place: string;
  onClose: () => void;
}

/** Someone who is invited gets an e-mail, and chooses their own password. */
export function InviteForm({ start, place, onClose }: InviteFormProps) {
  const form = useForm({ start, errors: invitationErrors, write: useInviteUser(), onSaved: onClose });
  const { email, roleId, branchIds } = form.draft;
  return (
    <RecordForm form={form} title="Invite user" place={place} saveLabel="Send invitation" onClose={onClose}>
      <FormText
        req
        form={form}
        name="name"
        label="Full name"
        placeholder="Juan Dela Cruz"
        autoCapitalize="words"
        autoCorrect={false}
        maxLength={120}
      />
      <FormEmail
        req
        atOnce={email.trim() !== ''}
        form={form}
        name="email"
        label="Email address"
        placeholder="juan@example.com"
        maxLength={120}
      />
      <RoleField value={roleId} onChange={(id) => form.set({ roleId: id })} />
      <BranchesField
        req
        value={branchIds}
        error={form.errorOf('branchIds', true)}
        onChange={(ids) => form.set({ branchIds: ids })}
      />
    </RecordForm>
  );
}
