import { Text } from '@/kit/Text';

/** Why something did not work, beside the button that starts it again. */
export function FailureLine({ text }: { text: string | null }) {
  if (text === null) return null;
  return (
    <Text color="color-danger" accessibilityRole="alert" style={{ textAlign: 'center' }}>
      {text}
    </Text>
  );
}
