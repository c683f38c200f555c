import type { PropsWithChildren } from 'react';
import { View } from 'react-native';

import { useOffline } from '@/client/http/useOffline';
import { Button } from '@/kit/controls/Button';
import { RECONNECT } from '@/kit/form/FormBar';
import { FormIssues, type FormIssue } from '@/kit/form/FormIssues';
import type { FormControls } from '@/kit/form/useForm';
import { wholeWords } from '@/kit/letters';
import { SheetForm } from '@/kit/sheets/SheetForm';
import { SheetHeader } from '@/kit/sheets/SheetHeader';

interface RecordFormProps extends PropsWithChildren {
  form: FormControls;
  title: string;
  /** As the list names it. */
  place: string;
  saveLabel?: string;
  /** Can't be undone. */
  danger?: boolean;
  /** For a form that is longer than its sheet: saving can be tried at any time, and what is wrong shows here. */
  issues?: readonly FormIssue[];
  /** Shown while the server can't be reached. */
  reconnect?: string;
  onClose: () => void;
}

/** The fields of a record in a sheet, between a header and the button that saves them. */
export function RecordForm(props: RecordFormProps) {
  const { form, title, place, saveLabel = 'Save', danger = false, issues, onClose, children } = props;
  const { reconnect = RECONNECT } = props;
  const offline = useOffline();
  const { save, busy, blocked } = form;
  return (
    <>
      <SheetHeader title={title} subtitle={place} onClose={onClose} />
      <SheetForm
        onEnd={offline ? undefined : save}
        footer={
          <View style={{ gap: 10 }}>
            <FormIssues issues={offline ? [...(issues ?? []), { text: reconnect }] : (issues ?? [])} />
            {/* With very large letters, they stand one below the other. */}
            <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 10 }}>
              {issues && (
                <Button
                  variant="secondary"
                  label="Cancel"
                  style={{ flex: 1, minWidth: wholeWords('Cancel', 15) + 34 }}
                  onPress={onClose}
                />
              )}
              <Button
                variant={danger ? 'danger' : 'primary'}
                label={saveLabel}
                disabled={offline || (blocked && !issues)}
                loading={busy}
                style={{ flex: 2, minWidth: wholeWords(saveLabel, 15) + 34 }}
                onPress={save}
              />
            </View>
          </View>
        }
      >
        {children}
      </SheetForm>
    </>
  );
}
