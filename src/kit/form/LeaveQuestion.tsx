import { useEffect } from 'react';

import { ConfirmSheet } from '@/kit/sheets/ConfirmSheet';

import { isUnsaved, settleDrafts, useUnsaved } from './drafts';
import { stay, useLeaving } from './leave';

/** Asks before typed work is lost. There is one of these, over every page and sheet. */
export function LeaveQuestion() {
  const leaving = useLeaving();
  // A lock doesn't wait for an answer.
  useEffect(() => stay, []);
  // Drafts that were being sent, and are saved by now, don't wait either.
  const isSaved = useUnsaved(() => leaving !== null && !isUnsaved(leaving.place));
  useEffect(() => {
    if (isSaved) stay();
  }, [isSaved]);
  const giveUp = () => {
    stay();
    if (!leaving) return;
    settleDrafts(leaving.place);
    leaving.go();
  };
  return (
    <ConfirmSheet
      visible={leaving !== null}
      title="Discard unsaved changes?"
      message="Leaving now will lose what you typed."
      {...leaving?.loss}
      confirmLabel="Discard and leave"
      cancelLabel="Keep editing"
      onClose={stay}
      onConfirm={giveUp}
    />
  );
}
