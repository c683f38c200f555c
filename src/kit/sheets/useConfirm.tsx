import { useState, type ReactNode } from 'react';

import { ConfirmSheet, type ConfirmOptions } from './ConfirmSheet';

/** Asks a question: `confirm` opens it, and the screen places `confirmSheet` once. A refusal calls nothing. */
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
      // Alone in here, its key is nobody else's: a screen may place two.
      <>
        <ConfirmSheet
          // A question that follows from an answer comes as a sheet of its own.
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
