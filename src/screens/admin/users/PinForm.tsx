import type { NewPin, UserRow } from '@/client/admin/users';
import { useClearPosPin, useSetPosPin } from '@/client/admin/useUsers';
import { useOffline } from '@/client/http/useOffline';
import { Button } from '@/kit/controls/Button';
import { Hint } from '@/kit/fields/Hint';
import { FormSecret } from '@/kit/form/FormSecret';
import { useForm } from '@/kit/form/useForm';
import { RecordForm } from '@/kit/records/RecordForm';
import { Text } from '@/kit/Text';
import { isLocalBackend } from '@/rules/activeMode';

import { pinErrors } from './userRules';

interface PinFormProps {
  user: UserRow;
  self: boolean;
  onClose: () => void;
}

export function PinForm({ user, self, onClose }: PinFormProps) {
  const { id: userId, name, hasPosPin } = user;
  const local = isLocalBackend();
  /** Changing what unlocks a device needs the current PIN or password. */
  const asks = self && local;
  const start: NewPin = { userId, currentPin: '', pin: '', pinConfirmation: '' };
  const form = useForm({
    start,
    secret: true,
    errors: (draft) => pinErrors(draft, asks),
    write: useSetPosPin(),
    onSaved: onClose,
  });
  const leave = () => {
    form.discard();
    onClose();
  };
  return (
    <RecordForm
      form={form}
      title={hasPosPin ? 'Change POS PIN' : 'Set POS PIN'}
      place={name}
      saveLabel="Save PIN"
      onClose={onClose}
    >
      <Text size={13} color="color-text-muted">
        {local
          ? `${name} unlocks this device with this PIN from now on. It replaces the present PIN or password.`
          : `${name} uses this PIN to sign in at an enrolled till instead of their password. Web sign-in is unaffected.`}
      </Text>
      {asks && (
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
      <Hint>
        4–6 digits. Stored hashed and never readable back; if it is forgotten, set a new one.
        {!local && hasPosPin && ' Removing it blocks PIN sign-in at every till until a new one is set.'}
      </Hint>
      {!local && hasPosPin && <RemovePin userId={userId} disabled={form.busy} onRemoved={leave} />}
    </RecordForm>
  );
}

interface RemovePinProps {
  userId: string;
  disabled: boolean;
  onRemoved: () => void;
}

function RemovePin({ userId, disabled, onRemoved }: RemovePinProps) {
  const offline = useOffline();
  const clear = useClearPosPin();
  return (
    <Button
      full
      variant="danger"
      label="Remove PIN"
      loading={clear.isPending}
      disabled={offline || disabled}
      onPress={() => clear.mutate(userId, { onSuccess: onRemoved })}
    />
  );
}
