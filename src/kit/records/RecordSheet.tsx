import type { ReactNode } from 'react';
import type { DimensionValue } from 'react-native';

import { leave, PlaceContext } from '@/kit/form/leave';
import { useSheetPlace } from '@/kit/form/useSheetPlace';
import { FormSheet } from '@/kit/sheets/FormSheet';

interface RecordSheetProps<Draft> {
  /** The values that the form starts with. The sheet is open while this is set. */
  start: Draft | null;
  onChange: (start: Draft | null) => void;
  /** Distinguishes the sheets of one page. */
  name?: string;
  maxHeight?: DimensionValue;
  /** Can't be closed while it is sending: whoever closed it before the answer might send the same again. */
  waits?: boolean;
  /** Draws the form, in a `RecordForm`. */
  children: (start: Draft, close: () => void) => ReactNode;
}

/** The sheet in which a record of a list is added or changed. */
export function RecordSheet<Draft extends object>(props: RecordSheetProps<Draft>) {
  const { start, onChange, name = 'sheet', maxHeight = '90%', waits = false, children } = props;
  const place = useSheetPlace(name, (unsaved) => onChange(unsaved as Draft));
  const close = () => {
    if (!waits) leave(place, () => onChange(null));
  };

  return (
    <FormSheet visible={start !== null} onClose={close} maxHeight={maxHeight}>
      <PlaceContext value={place}>{start !== null && children(start, close)}</PlaceContext>
    </FormSheet>
  );
}
