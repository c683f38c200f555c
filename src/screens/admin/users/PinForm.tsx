import type { NewPin, UserRow } from '@/client/admin/users';
import { useSetPosPin } from '@/client/admin/useUsers';
import { Hint } from '@/kit/fields/Hint';
import { FormSecret } from '@/kit/form/FormSecret';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { Text } from '@/kit/Text';

import { pinErrors } from './userRules';

interface PinFormProps {
  user: UserRow;
  self: boolean;
  onClose: () => void;
}

export function PinForm({ user, self, onClose }: PinFormProps) {
  const { id: userId, name, hasPosPin } = user;
  const start: NewPin = { userId, currentPin: '', pin: '', pinConfirmation: '' };
  const form = useForm({
    start,
    secret: true,
    errors: (draft) => pinErrors(draft, self),
    write: useSetPosPin(),
    onSaved: onClose,
  });
  return (
    <RecordForm
      form={form}
      title={hasPosPin ? 'Change POS PIN' : 'Set POS PIN'}
      place={name}
      saveLabel="Save PIN"
      onClose={onClose}
    >
      <Text size={13} color="color-text-muted">
        {`${name} unlocks this device with this PIN from now on. It replaces the present PIN or password.`}
      </Text>
      {self && (
        <FormSecret
          req
          form={form}
          name="currentPin"
          label={hasPosPin ? 'Current PIN' : 'Current password'}
          method={hasPosPin ? 'pin' : 'password'}
        />
      )}
      <FormSecret req form={form} name="pin" label="POS PIN" />
      <FormSecret req form={form} name="pinConfirmation" label="Confirm PIN" />
      <Hint>4–6 digits. Stored hashed and never readable back; if it is forgotten, set a new one.</Hint>
    </RecordForm>
  );
}
