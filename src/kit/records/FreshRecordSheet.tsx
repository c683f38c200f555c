import { useState, type ReactNode } from 'react';
import type { DimensionValue } from 'react-native';

import { SheetHeader } from '@/kit/sheets/SheetHeader';

import { FreshRecord, type FreshQuery } from './FreshRecord';
import { RecordSheet } from './RecordSheet';

interface FreshRecordSheetProps<Draft> {
  visible: boolean;
  onClose: () => void;
  /** Reads what the form starts with. */
  query: FreshQuery<Draft>;
  /** The title until the form is there. */
  title: string;
  /** Distinguishes the sheets of one page. */
  name: string;
  maxHeight?: DimensionValue;
  /** Draws the form, in a `RecordForm`. */
  children: (start: Draft, close: () => void) => ReactNode;
}

const UNREAD = {};

/** The sheet for a record that is read when it opens. */
export function FreshRecordSheet<Draft extends object>(props: FreshRecordSheetProps<Draft>) {
  const { visible, onClose, query, title, children, ...sheet } = props;
  /** Opens again what a lock has closed. */
  const [kept, setKept] = useState<Draft | null>(null);
  const change = (draft: object | null) => {
    setKept(draft as Draft | null);
    if (!draft) onClose();
  };
  return (
    <RecordSheet<object> {...sheet} start={kept ?? (visible ? UNREAD : null)} onChange={change}>
      {(_, close) =>
        kept ? (
          children(kept, close)
        ) : (
          <FreshRecord query={query} head={<SheetHeader title={title} onClose={close} />}>
            {(start) => children(start, close)}
          </FreshRecord>
        )
      }
    </RecordSheet>
  );
}
