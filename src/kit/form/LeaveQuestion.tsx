import { useEffect } from 'react';

import { ConfirmSheet } from '@/kit/sheets/ConfirmSheet';

import { isUnsaved, settleDrafts, useUnsaved } from './drafts';
import { stay, useLeaving } from './leave';

/** Asks whoever leaves typed work behind. There is one, over every page and sheet. */
export function LeaveQuestion() {
  const leaving = useLeaving();
  // A lock goes without an answer.
  useEffect(() => stay, []);
  // So does what was on its way already, and is saved by now.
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
