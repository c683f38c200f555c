import type { PropsWithChildren } from 'react';

import { useSyncStatus } from '@/client/register/useSyncStatus';
import { Button } from '@/kit/controls/Button';
import type { FormControls } from '@/kit/form/useForm';
import { SheetForm } from '@/kit/sheets/SheetForm';
import { SheetHeader } from '@/kit/sheets/SheetHeader';

interface RecordFormProps extends PropsWithChildren {
  form: FormControls;
  title: string;
  /** As the list names it. */
  place: string;
  saveLabel?: string;
  /** It can't be taken back. */
  danger?: boolean;
  onClose: () => void;
}

/** A record's fields in a sheet, between a header and the button that saves them. */
export function RecordForm(props: RecordFormProps) {
  const { form, title, place, saveLabel = 'Save', danger = false, onClose, children } = props;
  const offline = useSyncStatus(({ online }) => !online);
  const { save, busy, blocked } = form;
  return (
    <>
      <SheetHeader title={title} subtitle={place} onClose={onClose} />
      <SheetForm
        onEnd={offline ? undefined : save}
        footer={
          <Button
            full
            variant={danger ? 'danger' : 'primary'}
            label={saveLabel}
            disabled={blocked || offline}
            loading={busy}
            onPress={save}
          />
        }
      >
        {children}
      </SheetForm>
    </>
  );
}
