import type { UseMutationResult } from '@tanstack/react-query';
import { useContext, useRef, useState } from 'react';
import type { View } from 'react-native';

import { forgetSaved, settleDrafts, useUnsaved } from '@/kit/form/drafts';
import type { FormScroller } from '@/kit/form/FormPage';
import { PlaceContext } from '@/kit/form/leave';
import { useDraft } from '@/kit/form/useDraft';
import { useFormSender, type Sender } from '@/kit/form/useFormSender';

import type { Refusable } from './useRefusedLine';

interface EnteredLine {
  /** Unique within a document. */
  uid: string;
}

/** Null removes the line. */
export type ChangeLine<Line> = (uid: string, change: (line: Line) => Line | null) => void;

interface LineEntryOptions<Entry, Input, Saved> {
  /** The values of the untouched form. */
  start: Entry;
  /** The page keeps a copy of its own, and may be left without a question. */
  kept?: boolean;
  write: Pick<UseMutationResult<Saved, Error, Input>, 'isPending'> & Sender<Input, Saved>;
}

/** The state of a page where a document is entered line by line: an order, a delivery. */
export function useLineEntry<Head extends object, Line extends EnteredLine, Input, Saved>({
  start,
  kept,
  write,
}: LineEntryOptions<Head & { lines: readonly Line[] }, Input, Saved>) {
  const place = useContext(PlaceContext);
  const { value: entry, set } = useDraft(place, start, { kept });
  const { send, free, waiting } = useFormSender(place, write);
  const [tried, setTried] = useState(false);
  const [refused, setRefused] = useState({ uid: '', times: 0 });
  const [left, setLeft] = useState(false);
  const scroller = useRef<FormScroller>(null);

  const changeLine: ChangeLine<Line> = (uid, change) =>
    set((now) => ({
      ...now,
      lines: now.lines.flatMap((line) => (line.uid === uid ? (change(line) ?? []) : line)),
    }));
  const bringUp = (line: View) => scroller.current?.bringUp(line);

  return {
    entry,
    set,
    changeLine,
    /** For the form's page. */
    scroller,
    /** Somebody has tried to save, and something is wrong: what is missing shows from now on. */
    tried,
    /** Shows what is missing, and scrolls to the line that keeps the entry from being saved. */
    refuse: (line?: Line) => {
      setTried(true);
      setRefused(({ times }) => ({ uid: line?.uid ?? '', times: times + 1 }));
    },
    refusalOf: ({ uid }: Line): Refusable => ({ refused: uid === refused.uid ? refused.times : 0, onRefused: bringUp }),
    busy: write.isPending || waiting || left,
    /** Sends the entry, and nothing more until that is refused or the form goes on. */
    send: (input: Input, onSuccess: (saved: Saved) => void, onError?: (error: Error) => void, sent = entry) =>
      send(input, sent, { onSuccess, onError }),
    /**
     * The page stays open on what is stored now, with `lay` putting over it what was typed since. Tells whether that was
     * anything.
     */
    goOn: (stored: Head & { lines: readonly Line[] }, lay: (typed: typeof entry) => typeof entry): boolean => {
      free();
      set(lay);
      forgetSaved(place, stored);
      return useUnsaved.getState()[place] !== undefined;
    },
    /** The entry was saved, and its page is about to close. */
    settle: () => {
      setLeft(true);
      settleDrafts(place);
    },
  };
}
