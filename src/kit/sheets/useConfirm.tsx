import { useState, type ReactNode } from 'react';

import { ConfirmSheet, type ConfirmOptions } from './ConfirmSheet';

/** Asks a question: `confirm` opens it, and the screen draws `confirmSheet` once. Declining calls nothing. */
export function useConfirm(): { confirm: (question: ConfirmOptions) => void; confirmSheet: ReactNode } {
  const [question, setQuestion] = useState<ConfirmOptions | null>(null);
  const [accepted, setAccepted] = useState(0);
  const close = () => setQuestion(null);
  const accept = () => {
    close();
    setAccepted(accepted + 1);
    question?.onConfirm?.();
  };
  return {
    confirm: setQuestion,
    confirmSheet: (
      // Wrapped, so that its key can't collide: a screen may draw two.
      <>
        <ConfirmSheet
          // A question that follows from an answer opens as a sheet of its own.
          key={accepted}
          title=""
          confirmLabel=""
          {...question}
          visible={question !== null}
          onClose={close}
          onConfirm={accept}
        />
      </>
    ),
  };
}
