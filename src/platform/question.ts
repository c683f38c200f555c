import { create } from 'zustand';

export interface Question {
  title: string;
  message: string;
  confirmLabel: string;
}

interface AskedQuestion extends Question {
  answer: (yes: boolean) => void;
}

/** The question that is being asked. The kit draws it over every page and sheet. */
export const useQuestion = create<AskedQuestion | null>(() => null);

/** For code that needs an answer but draws nothing itself. A question that is closed without an answer is declined. */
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
