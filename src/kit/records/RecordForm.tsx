import type { PropsWithChildren } from 'react';

import { useSyncStatus } from '@/client/register/useSyncStatus';
import { Button } from '@/kit/controls/Button';
import { SheetForm } from '@/kit/sheets/SheetForm';
import { SheetHeader } from '@/kit/sheets/SheetHeader';

interface RecordFormProps extends PropsWithChildren {
  title: string;
  /** As the list names it. */
  place: string;
  saveLabel?: string;
  /** Something is missing or wrong. */
  blocked: boolean;
  saving: boolean;
  onSave: () => void;
  onClose: () => void;
}

/** A record's fields between a header and the button that saves them. */
export function RecordForm({
  title,
  place,
  saveLabel = 'Save',
  blocked,
  saving,
  onSave,
  onClose,
  children,
}: RecordFormProps) {
  const offline = useSyncStatus(({ online }) => !online);
  return (
    <>
      <SheetHeader title={title} subtitle={place} onClose={onClose} />
      <SheetForm
        footer={<Button full label={saveLabel} disabled={blocked || offline} loading={saving} onPress={onSave} />}
      >
        {children}
      </SheetForm>
    </>
  );
}
