import type { ReactNode } from 'react';

import { FormSheet } from '@/kit/sheets/FormSheet';

interface RecordSheetProps<Draft> {
  /** What the form starts with. The sheet is open while there is one. */
  draft: Draft | null;
  onClose: () => void;
  /** Draws the form, in a `RecordForm`. */
  children: (draft: Draft) => ReactNode;
}

/** The sheet in which a record of a list is made or changed. */
export function RecordSheet<Draft>({ draft, onClose, children }: RecordSheetProps<Draft>) {
  return (
    <FormSheet visible={draft !== null} onClose={onClose} maxHeight="90%">
      {draft !== null && children(draft)}
    </FormSheet>
  );
}
