import { Text } from '@/kit/Text';

/** Whose sign-in a page is about. */
export function PersonLine({ name }: { name: string }) {
  return (
    <Text size={16} weight="semibold" style={{ textAlign: 'center' }}>
      {name}
    </Text>
  );
}
