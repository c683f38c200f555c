import { create } from 'zustand';

export interface Question {
  title: string;
  message: string;
  confirmLabel: string;
}

interface AskedQuestion extends Question {
  answer: (yes: boolean) => void;
}

/** What is being asked now. The kit draws it over every page and sheet. */
export const useQuestion = create<AskedQuestion | null>(() => null);

/** For whoever can't go on without an answer, and draws nothing. A question that nobody answers counts as declined. */
export function ask(question: Question): Promise<boolean> {
  answerQuestion(false);
  return new Promise((answer) => {
    useQuestion.setState({ ...question, answer }, true);
  });
}

export function answerQuestion(yes: boolean): void {
  useQuestion.getState()?.answer(yes);
  useQuestion.setState(null, true);
}
