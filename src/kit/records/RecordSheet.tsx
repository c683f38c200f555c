import { useContext, useEffect, useEffectEvent, type ReactNode } from 'react';
import type { DimensionValue } from 'react-native';

import { useUnsaved } from '@/kit/form/drafts';
import { leave, PlaceContext } from '@/kit/form/leave';
import { FormSheet } from '@/kit/sheets/FormSheet';

interface RecordSheetProps<Draft> {
  /** What the form starts with. The sheet is open while there is one. */
  start: Draft | null;
  onChange: (start: Draft | null) => void;
  /** Tells the sheets of one page apart. */
  name?: string;
  maxHeight?: DimensionValue;
  /** Draws the form, in a `RecordForm`. */
  children: (start: Draft, close: () => void) => ReactNode;
}

/** The sheet in which a record of a list is made or changed. */
export function RecordSheet<Draft extends object>(props: RecordSheetProps<Draft>) {
  const { start, onChange, name = 'sheet', maxHeight = '90%', children } = props;
  const place = `${useContext(PlaceContext)} ${name}`;
  const close = () => leave(place, () => onChange(null));

  const openAgain = useEffectEvent(() => {
    const unsaved = useUnsaved.getState()[place];
    if (unsaved && !unsaved.settled) onChange(unsaved.start as Draft);
  });
  // A lock has closed it, and what was typed in it is still there.
  useEffect(() => openAgain(), []);

  return (
    <FormSheet visible={start !== null} onClose={close} maxHeight={maxHeight}>
      <PlaceContext value={place}>{start !== null && children(start, close)}</PlaceContext>
    </FormSheet>
  );
}
