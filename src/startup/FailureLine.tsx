import { useContext, useEffect, useRef } from 'react';
import { View } from 'react-native';

import { AlertText } from '@/kit/AlertText';
import { InSightContext } from '@/kit/InSightContext';
import { Text } from '@/kit/Text';

interface FailureLineProps {
  text: string | null;
  /** Not said aloud by a screen reader. */
  silent?: boolean;
}

/** Why something did not work, beside the button that starts it again. */
export function FailureLine({ text, silent = false }: FailureLineProps) {
  const line = useRef<View>(null);
  const bringInSight = useContext(InSightContext);
  const failed = text !== null;
  useEffect(() => {
    if (failed && line.current) bringInSight(line.current);
  }, [failed, bringInSight]);
  if (!failed) return null;
  const Line = silent ? Text : AlertText;
  return (
    <View ref={line}>
      <Line color="color-danger" style={{ textAlign: 'center' }}>
        {text}
      </Line>
    </View>
  );
}
