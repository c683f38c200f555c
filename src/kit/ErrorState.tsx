import { StatusArea } from './StatusArea';
import { Tappable } from './Tappable';
import { Text } from './Text';

interface ErrorStateProps {
  title?: string;
  message?: string | null;
  onRetry?: () => void;
}

export function ErrorState({ title = 'Something went wrong', message, onRetry }: ErrorStateProps) {
  return (
    <StatusArea>
      <Text size={16} weight="semibold" color="color-danger" accessibilityRole="alert" style={{ textAlign: 'center' }}>
        {title}
      </Text>
      <Text color="color-text-muted" style={{ textAlign: 'center' }}>
        {message ?? 'Please try again.'}
      </Text>
      {onRetry && (
        <Tappable onPress={onRetry} hitSlop={12}>
          <Text weight="bold" color="color-brand">
            Tap to retry
          </Text>
        </Tappable>
      )}
    </StatusArea>
  );
}
