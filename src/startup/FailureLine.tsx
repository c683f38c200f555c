import { AlertText } from '@/kit/AlertText';

/** Why something did not work, beside the button that starts it again. */
export function FailureLine({ text }: { text: string | null }) {
  if (text === null) return null;
  return <AlertText style={{ textAlign: 'center' }}>{text}</AlertText>;
}
