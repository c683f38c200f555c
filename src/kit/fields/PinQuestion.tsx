import { Button, type ButtonProps } from '@/kit/controls/Button';

import { Field } from './Field';
import { SecretField, type SecretFieldProps } from './SecretField';
import { usePinQuestion, type PinWrite } from './usePinQuestion';

interface PinQuestionProps<Input, Result> extends Pick<SecretFieldProps, 'autoFocus' | 'placeholder' | 'maxLength'> {
  /** Whose PIN it is. */
  label: string;
  /** Shows the label above the field, as in a form. */
  labelled?: boolean;
  /** The label of the button. */
  action: string;
  variant?: ButtonProps['variant'];
  write: PinWrite<Input, Result>;
  /** What to send along with the PIN, or null while something else is missing. */
  input: ((pin: string) => Input) | null;
  onAllowed: (result: Result) => void;
}

/** Asks for the PIN of somebody who may approve what the signed-in person may not do alone. */
export function PinQuestion<Input, Result>(props: PinQuestionProps<Input, Result>) {
  const { label, labelled = false, action, variant, write, input, onAllowed, ...field } = props;
  const { pin, setPin, isShort, isBusy, send } = usePinQuestion(write);
  const submit = () => {
    if (input && !isShort) send(input(pin), onAllowed);
  };
  const secret = (
    <SecretField
      alone
      accessibilityLabel={label}
      returnKeyType="done"
      // After a refusal, the next PIN can be typed at once.
      blurOnSubmit={false}
      value={pin}
      onChangeText={setPin}
      onSubmitEditing={submit}
      {...field}
    />
  );
  return (
    <>
      {labelled ? <Field label={label}>{secret}</Field> : secret}
      <Button full variant={variant} label={action} disabled={!input || isShort} loading={isBusy} onPress={submit} />
    </>
  );
}
