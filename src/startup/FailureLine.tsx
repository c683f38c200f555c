import { AlertText } from '@/kit/AlertText';
import { Text } from '@/kit/Text';

interface FailureLineProps {
  text: string | null;
  /** Not said aloud by a screen reader. */
  silent?: boolean;
}

/** Why something did not work, beside the button that starts it again. */
export function FailureLine({ text, silent = false }: FailureLineProps) {
  if (text === null) return null;
  const Line = silent ? Text : AlertText;
  return (
    <Line color="color-danger" style={{ textAlign: 'center' }}>
      {text}
    </Line>
  );
}
