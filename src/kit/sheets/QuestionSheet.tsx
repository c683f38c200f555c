import { useEffect } from 'react';

import { answerQuestion, useQuestion } from '@/platform/question';

import { ConfirmSheet } from './ConfirmSheet';

/** Shows what is asked by `ask`. There is one of these, over every page and sheet. */
export function QuestionSheet() {
  const question = useQuestion();
  // A lock doesn't wait for an answer.
  useEffect(() => () => answerQuestion(false), []);
  return (
    <ConfirmSheet
      title=""
      confirmLabel=""
      {...question}
      visible={question !== null}
      onClose={() => answerQuestion(false)}
      onConfirm={() => answerQuestion(true)}
    />
  );
}
