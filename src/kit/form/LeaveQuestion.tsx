import { useEffect } from 'react';

import { ConfirmSheet } from '@/kit/sheets/ConfirmSheet';

import { isAt, isUnsaved, settleDrafts, useUnsaved } from './drafts';
import { stay, useLeaving } from './leave';
import { useWaiting } from './useFormSender';

/** Nobody can take back what is on its way. */
const SENDING = {
  title: 'Leave while it is being saved?',
  subtitle: undefined,
  message: 'It may be saved all the same: check that before you enter it again. Anything else you typed is lost.',
  confirmLabel: 'Leave',
  cancelLabel: 'Wait',
};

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
  const isSending = useWaiting((keys) => leaving !== null && keys.some((key) => isAt(leaving.place, key)));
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
      confirmLabel="Discard and leave"
      cancelLabel="Keep editing"
      {...(isSending ? SENDING : leaving?.loss)}
      onClose={stay}
      onConfirm={giveUp}
    />
  );
}
