import { StatusArea } from './StatusArea';
import { Text } from './Text';

export function EmptyState({ title, subtitle = '' }: { title: string; subtitle?: string }) {
  return (
    <StatusArea>
      <Text size={16} weight="bold" style={{ textAlign: 'center' }}>
        {title}
      </Text>
      {subtitle !== '' && (
        <Text color="color-text-subtle" style={{ textAlign: 'center' }}>
          {subtitle}
        </Text>
      )}
    </StatusArea>
  );
}
