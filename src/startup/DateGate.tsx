import { useEffect, useState, type PropsWithChildren } from 'react';

import { CenteredPage } from '@/kit/CenteredPage';
import { useWrongDate, wrongDate } from '@/kit/useWrongDate';

/** Nothing is chosen or recorded before the device's date can be right. */
export function DateGate({ children }: PropsWithChildren) {
  const [isRight, setRight] = useState(() => wrongDate() === '');
  return isRight ? children : <DatePage onRight={() => setRight(true)} />;
}

function DatePage({ onRight }: { onRight: () => void }) {
  const question = useWrongDate();
  const isRight = question === null;
  useEffect(() => {
    if (isRight) onRight();
  }, [isRight, onRight]);
  return <CenteredPage>{question}</CenteredPage>;
}
