import { Fragment } from 'react';

import type { NewUser } from '@/client/admin/users';
import { useCreateUser } from '@/client/admin/useUsers';
import { ChoiceGroup } from '@/kit/controls/ChoiceGroup';
import { Field } from '@/kit/fields/Field';
import { FormSecret } from '@/kit/form/FormSecret';
import { FormText } from '@/kit/form/FormText';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';

import { RoleField } from './RoleField';
import { newUserErrors } from './userRules';

const METHODS = [
  { value: 'password', label: 'Password' },
  { value: 'pin', label: 'PIN' },
] as const;

interface CreateUserFormProps {
  start: NewUser;
  place: string;
  onClose: () => void;
}

/** Adds a user, who can unlock the device at once. */
export function CreateUserForm({ start, place, onClose }: CreateUserFormProps) {
  const form = useForm({ start, secret: true, errors: newUserErrors, write: useCreateUser(), onSaved: onClose });
  const { method, roleId } = form.draft;
  const noun = method === 'pin' ? 'PIN' : 'password';
  const secret = { method, maxLength: method === 'pin' ? 6 : 120 };
  return (
    <RecordForm form={form} title="Add user" place={place} saveLabel="Create user" onClose={onClose}>
      <FormText
        req
        form={form}
        name="name"
        label="User name"
        placeholder="e.g. Ana Reyes"
        autoCapitalize="words"
        autoCorrect={false}
        maxLength={120}
      />
      <Field label="Sign in with" req>
        <ChoiceGroup
          look="chips"
          options={METHODS}
          value={method}
          onChange={(next) => form.set({ method: next, secret: '', confirmation: '' })}
        />
      </Field>
      {/* New fields, as Android would show a password that is typed where a PIN was. */}
      <Fragment key={method}>
        <FormSecret
          req
          form={form}
          name="secret"
          label={method === 'pin' ? 'PIN' : 'Password'}
          hint={method === 'pin' ? undefined : 'Only a PIN can approve something at the register.'}
          {...secret}
        />
        <FormSecret req form={form} name="confirmation" label={`Confirm ${noun}`} {...secret} />
      </Fragment>
      <RoleField value={roleId} onChange={(id) => form.set({ roleId: id })} />
    </RecordForm>
  );
}
