import { Text } from '@/kit/Text';

interface LengthHintProps {
  /** The length of what was typed. */
  typed: number;
  min: number;
  max: number;
}

/** Below a text that must not be too short: the button that sends it waits for that. */
export function LengthHint({ typed, min, max }: LengthHintProps) {
  return (
    <Text size={11.5} color={typed < min ? 'color-warning' : 'color-text-muted'}>
      {typed < min ? `At least ${min} characters (${typed}/${min})` : `${typed}/${max}`}
    </Text>
  );
}
