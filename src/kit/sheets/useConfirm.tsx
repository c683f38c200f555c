import { useState, type ReactNode } from 'react';

import { ConfirmSheet, type ConfirmOptions } from './ConfirmSheet';

/** Asks a question: `confirm` opens it, and the screen places `confirmSheet` once. A refusal calls nothing. */
export function useConfirm(): { confirm: (question: ConfirmOptions) => void; confirmSheet: ReactNode } {
  const [question, setQuestion] = useState<ConfirmOptions | null>(null);
  const close = () => setQuestion(null);
  const accept = () => {
    close();
    question?.onConfirm?.();
  };
  return {
    confirm: setQuestion,
    confirmSheet: (
      <ConfirmSheet
        title=""
        confirmLabel=""
        {...question}
        visible={question !== null}
        onClose={close}
        onConfirm={accept}
      />
    ),
  };
}
