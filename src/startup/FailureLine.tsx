import { View } from 'react-native';

import { AlertText } from '@/kit/AlertText';
import { Text } from '@/kit/Text';
import { useInSight } from '@/kit/useInSight';

interface FailureLineProps {
  text: string | null;
  /** Not said aloud by a screen reader. */
  silent?: boolean;
}

/** Why something did not work, beside the button that starts it again. */
export function FailureLine({ text, silent = false }: FailureLineProps) {
  const failed = text !== null;
  const line = useInSight(failed);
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
